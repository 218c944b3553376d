// Follows the process of a game to its end. Some games leave through paths that the exit event does not show: on Windows
// a starter hands over to the real game and ends, or a game stays behind without a window.
import { type ChildProcess, spawn } from 'node:child_process'
import { basename } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { loggerGet } from '../../system/LoggerApi'
import type { LaunchCommand } from '../launchers/LauncherBase'
import type { GameOutput } from './GameOutput'
import { killProcessTreeWindows, processDescendantPidsWindows, processHasMainWindowWindows } from './windowsProcesses'

const TICK_MS = 1000
const HANDOFF_SCANS = 20
const HANDOFF_PAUSE_MS = 250
const HANDOFF_DEPTH = 4
const WINDOWLESS_TICKS_MAX = 8
const KILL_PAUSE_MS = 5000

/** Other signals end a program from outside. */
const CRASH_SIGNALS: NodeJS.Signals[] = ['SIGABRT', 'SIGBUS', 'SIGFPE', 'SIGILL', 'SIGSEGV']

const START_FAILURES: Record<string, string | undefined> = {
  EACCES: 'it has no permission to run as a program.',
  ENOEXEC: 'it is no program for this computer.',
}

export type GameEndSource = 'error' | 'exit' | 'close' | 'watchdog' | 'forced_kill_background'

interface GameWatchParts {
  command: LaunchCommand
  exe: string
  output: GameOutput
  /** Called once. The source "error" means that the process never started, so there are no saves to send. */
  onEnd(source: GameEndSource): void
}

export function processAlive(pid: number | undefined): boolean {
  if (!pid || pid <= 0) return false
  try {
    process.kill(pid, 0)
    return true
  } catch {
    return false
  }
}

export class GameWatch {
  /** Rejects when the system cannot run the program. */
  readonly started: Promise<void>
  private readonly root: ChildProcess
  private pid: number | undefined
  private isEnded = false
  private isExitHandled = false
  private isTicking = false
  private isWindowSeen = false
  private windowlessTicks = 0
  private killedAt = 0
  private readonly timer: NodeJS.Timeout

  constructor(private readonly parts: GameWatchParts) {
    const { command, output } = parts
    const values = [...command.clFlags, ...command.clArgs]
    loggerGet().info(`Spawning launcher: ${command.execCommand} ${values.join(' ')}`)
    // `detached` puts the game into a process group of its own, so that Ctrl+C in Vantor's terminal does not end it.
    this.root = output.use((file) =>
      spawn(command.execCommand, values, {
        ...command.spawnArgs,
        detached: process.platform !== 'win32',
        stdio: ['ignore', 'ignore', file],
      }),
    )
    this.root.unref()
    this.pid = this.root.pid
    this.started = new Promise((resolve, reject) => {
      this.root.on('spawn', resolve)
      this.root.on('error', (error) => {
        loggerGet().error(`Game child process error: ${error.message || 'unknown error'}`)
        this.end('error')
        const reason = START_FAILURES[(error as NodeJS.ErrnoException).code ?? ''] ?? error.message
        reject(new Error(`${basename(command.execCommand)} cannot be started: ${reason}`))
      })
    })
    this.root.on('exit', (code, signal) => {
      loggerGet().info(`Game child process exited with code ${code}${signal ? ` signal ${signal}` : ''}`)
      this.exitHandle()
    })
    this.timer = setInterval(() => void this.tick(), TICK_MS)
    this.timer.unref()
  }

  /** Undefined when the system could not run the program. */
  get processId(): number | undefined {
    return this.pid
  }

  /** Whether the program ended with an error or has crashed. */
  get hasFailed(): boolean {
    const { exitCode, signalCode } = this.root
    return Boolean(exitCode) || (signalCode !== null && CRASH_SIGNALS.includes(signalCode))
  }

  private async exitHandle() {
    // When a starter has handed over to the real game, the end of the starter is not the end of the game.
    if (this.isEnded || this.isExitHandled || this.pid !== this.root.pid) return
    this.isExitHandled = true
    const isHandedOver = await this.handoff()
    this.isExitHandled = false
    if (!isHandedOver) this.end('exit')
  }

  private async handoff(): Promise<boolean> {
    if (process.platform !== 'win32' || this.parts.exe !== 'native') return false
    for (let scan = 0; scan < HANDOFF_SCANS; scan++) {
      if (scan) await delay(HANDOFF_PAUSE_MS)
      const descendants = (await processDescendantPidsWindows(this.root.pid, HANDOFF_DEPTH)).filter(processAlive)
      if (!descendants.length) continue
      const windows = await Promise.all(descendants.map(processHasMainWindowWindows))
      this.pid = descendants[Math.max(0, windows.indexOf(true))]
      const pids = `rootPid=${this.root.pid} adoptedPid=${this.pid} descendants=${descendants.join(',')}`
      loggerGet().info(`Native bootstrap handoff: ${pids}`)
      return true
    }
    const { execCommand } = this.parts.command
    loggerGet().warn(
      `Native bootstrap handoff found no live descendants: rootPid=${this.root.pid} command=${execCommand}`,
    )
    return false
  }

  private async tick() {
    if (this.isEnded || this.isTicking || this.isExitHandled) return
    this.isTicking = true
    try {
      this.parts.output.errorsLog()
      const isRootGone = this.pid === this.root.pid && (this.root.exitCode !== null || this.root.signalCode !== null)
      if (isRootGone || !processAlive(this.pid)) {
        loggerGet().warn(`Game process watchdog finalized pid=${this.pid} for ${this.parts.exe}`)
        this.end('watchdog')
      } else await this.backgroundCheck()
    } catch (error) {
      loggerGet().warn(`Game process watchdog: ${(error as Error).message}`)
    } finally {
      this.isTicking = false
    }
  }

  /** Windows only: a game that had a window and lost it for long does not end by itself any more. */
  private async backgroundCheck() {
    const hasWindow = await processHasMainWindowWindows(this.pid)
    if (hasWindow) this.isWindowSeen = true
    if (hasWindow) this.windowlessTicks = 0
    else if (hasWindow === false && this.isWindowSeen) this.windowlessTicks++
    if (this.windowlessTicks < WINDOWLESS_TICKS_MAX || Date.now() - this.killedAt < KILL_PAUSE_MS) return
    this.killedAt = Date.now()
    const { exe } = this.parts
    loggerGet().warn(
      `Game process stuck in background, force-killing pid=${this.pid} emulator=${exe} noWindowTicks=${this.windowlessTicks}`,
    )
    await killProcessTreeWindows(this.pid)
    if (processAlive(this.pid)) loggerGet().warn(`Forced kill did not terminate pid=${this.pid} for ${exe}`)
    else this.end('forced_kill_background')
  }

  private end(source: GameEndSource) {
    const about = `source=${source} emulator=${this.parts.exe} pid=${this.pid}`
    if (this.isEnded) return loggerGet().info(`Game exit ignored (already finalized): ${about}`)
    this.isEnded = true
    clearInterval(this.timer)
    loggerGet().info(`Game exit finalized: ${about} runAfterHook=${source !== 'error'}`)
    this.parts.onEnd(source)
  }
}
