// A virtual screen (Xvfb) with a window manager, so that tests with windows run anywhere.
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'
import { X11Display } from '../../desktop/x11/X11Display'

export interface TestDisplay {
  /** Such as `:5`. */
  display: string
  stop(): void
}

export async function displayStart(size = '1920x1040'): Promise<TestDisplay> {
  // Xvfb chooses a free display itself and writes its number to descriptor 3, the fourth entry of
  // `stdio`. '5' and a line break become `:5`.
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', `${size}x24`, '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = await Promise.race([once(server.stdio[3]!, 'data'), endOf(server, 'Xvfb')])
  const display = `:${String(number).trim()}`
  const manager = spawn('openbox', { stdio: 'ignore', env: { ...process.env, DISPLAY: display } })
  const stop = () => {
    manager.kill()
    server.kill()
  }
  try {
    await Promise.race([managerAwait(display), endOf(manager, 'openbox')])
  } catch (error) {
    // The caller never gets `stop` if this fails, so both processes are ended here.
    stop()
    throw error
  }
  return { display, stop }
}

/**
 * Never resolves, only throws, so it can merely lose a race or fail it. A program that isn't
 * installed emits 'error', not 'exit'. When `stop` later ends the process, the settled race
 * absorbs the rejection.
 */
async function endOf(child: ChildProcess, name: string): Promise<never> {
  const [reason] = await Promise.race([once(child, 'exit'), once(child, 'error')])
  throw new Error(`${name} did not start: ${reason}`)
}

/** The window manager is ready once it has set `_NET_WORKAREA`. */
async function managerAwait(display: string) {
  const x11 = await X11Display.open(display)
  while (!(await x11.numbersGet(x11.root, '_NET_WORKAREA')).length) await delay(20)
  x11.close()
}
