import { spawn } from 'node:child_process'
import { once } from 'node:events'
import dbus from 'dbus-next'

/** A bus of the test's own, on which programs talk to each other as on a Linux desktop. */
export async function messageBusStart() {
  const daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  const [output] = await once(daemon.stdout, 'data')
  const address = String(output).trim()
  const bus = dbus.sessionBus({ busAddress: address })
  return {
    /** The test's own way onto it. */
    bus,
    /** Programs look for it in `DBUS_SESSION_BUS_ADDRESS`. */
    address,
    stop() {
      bus.disconnect()
      daemon.kill()
    },
  }
}

export type MessageBus = Awaited<ReturnType<typeof messageBusStart>>
