// Follows the process of a game to its end. Some games leave through paths that the exit event does not show: on Windows
// a starter hands over to the real game and ends, or a game stays behind without a window.
import type { ChildProcess } from 'node:child_process'
import { constants } from 'node:os'
import { dirname } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { loggerGet } from '../../system/LoggerApi'
import type { LaunchCommand } from '../launchers/LauncherBase'
import type { GameOutput } from './GameOutput'
import { ProcessFamily } from './ProcessFamily'
import { processAlive } from './processAlive'
import { processStartedAtGet } from './processStartedAtGet'
import { programSpawn } from './programSpawn'
import { killProcessTreeWindows, processHasMainWindowWindows, processPidsBelowWindows } from './windowsProcesses'

const TICK_MS = 1000
const HANDOFF_LIMIT_MS = 5000
const HANDOFF_PAUSE_MS = 250
const WINDOWLESS_TICKS_MAX = 8
const KILL_PAUSE_MS = 5000
const PAUSE_TICKS_MAX = 4

/** Other signals end a program from outside. */
const CRASH_SIGNALS: NodeJS.Signals[] = ['SIGABRT', 'SIGBUS', 'SIGFPE', 'SIGILL', 'SIGSEGV']
/** A start script ends with 128 and the number of the signal that has ended its game. */
const QUIT_CODES = (['SIGHUP', 'SIGINT', 'SIGKILL', 'SIGTERM'] as const).map((name) => 128 + constants.signals[name])

export type GameEndSource = 'error' | 'exit' | 'close' | 'watchdog' | 'forced_kill_background'

interface GameWatchParts {
  command: LaunchCommand
  exe: string
  output: GameOutput
  /** A starter has ended, and the game goes on in this process. */
  onHandoff(pid: number): void
  /** Called once. The source "error" means that the process never started, so there are no saves to send. */
  onEnd(source: GameEndSource): void
}

export class GameWatch {
  /** Rejects when the system cannot run the program. */
  readonly started: Promise<void>
  private readonly root: ChildProcess
  private readonly family = new ProcessFamily()
  private readonly startedAt = performance.now()
  private rootEndedAt = 0
  private pid: number | undefined
  /** When the process began that has taken over from a starter. */
  private adoptedStartedAt: string | null | undefined
  private isEnded = false
  private isHandingOff = false
  private isTicking = false
  private isKilling = false
  private isWindowSeen = false
  private windowlessTicks = 0
  private killedAt = 0
  private calmChecks = 0
  private pauseTicks = 0
  private readonly timer: NodeJS.Timeout

  constructor(private readonly parts: GameWatchParts) {
    const { command, output } = parts
    const values = [...command.clFlags, ...command.clArgs]
    loggerGet().info(`Spawning launcher: ${command.execCommand} ${values.join(' ')}`)
    // Without `detached`, Ctrl+C in Vantor's terminal ends the game, and on Windows every end of Vantor does.
    this.root = output.use((file) =>
      programSpawn(command.execCommand, values, {
        ...command.spawnArgs,
        detached: true,
        stdio: ['ignore', 'ignore', file],
      }),
    )
    this.root.unref()
    this.pid = this.root.pid
    if (this.pid) this.family.add([this.pid])
    this.started = new Promise((resolve, reject) => {
      this.root.on('spawn', resolve)
      this.root.on('error', (error) => {
        loggerGet().error(`Game child process error: ${error.message || 'unknown error'}`)
        this.end('error')
        reject(error)
      })
    })
    this.root.on('exit', (code, signal) => {
      this.rootEndedAt = performance.now()
      loggerGet().info(`Game child process exited with code ${code}${signal ? ` signal ${signal}` : ''}`)
      // The system may tell of a forced end only after the command that has forced it.
      if (this.pid === this.root.pid) void this.processEnded(this.killedAt ? 'forced_kill_background' : 'exit')
    })
    this.timer = setInterval(() => void this.tick(), TICK_MS)
    this.timer.unref()
    // A starter may have ended before the first tick.
    if (this.hasStarters) void this.family.look()
  }

  /** Undefined when the system could not run the program. */
  get processId(): number | undefined {
    return this.pid
  }

  /**
   * How long the program had run when it ended with an error or crashed. Undefined when it did neither, and for a game
   * that has taken over from a starter, whose end nobody is told.
   */
  get failedAfterMs(): number | undefined {
    const { exitCode, signalCode } = this.root
    const hasFailed = signalCode ? CRASH_SIGNALS.includes(signalCode) : exitCode && !QUIT_CODES.includes(exitCode)
    return hasFailed && !this.killedAt && this.pid === this.root.pid ? this.rootEndedAt - this.startedAt : undefined
  }

  private get hasStarters(): boolean {
    return process.platform === 'win32' && this.parts.exe === 'native'
  }

  /** When a starter has handed over to the real game, the end of the starter is not the end of the game. */
  private async processEnded(source: GameEndSource) {
    if (this.isEnded || this.isHandingOff || this.isKilling) return
    this.isHandingOff = true
    const isHandedOver = this.hasStarters && (await this.handoff())
    this.isHandingOff = false
    if (!isHandedOver) this.end(source)
  }

  private async handoff(): Promise<boolean> {
    const { execCommand, target = execCommand } = this.parts.command
    const endsAt = performance.now() + HANDOFF_LIMIT_MS
    do {
      await this.family.look()
      // Batch files end at once after `start`, and some games have their shop's program start them anew.
      if (!this.family.living.length)
        this.family.add((await processPidsBelowWindows(dirname(target), this.family.startedMs)) ?? [])
      if (await this.adopt(this.family.living)) return true
      await delay(HANDOFF_PAUSE_MS)
    } while (performance.now() < endsAt)
    loggerGet().info(`Native bootstrap handoff found no live descendants: rootPid=${this.root.pid} command=${target}`)
    return false
  }

  private async adopt(descendants: number[]): Promise<boolean> {
    const windows = await Promise.all(descendants.map((pid) => processHasMainWindowWindows(pid)))
    const pid = descendants[Math.max(0, windows.indexOf(true))]
    const startedAt = pid && (await processStartedAtGet(pid))
    if (!pid || !processAlive(pid)) return false
    this.pid = pid
    this.adoptedStartedAt = startedAt || null
    this.isWindowSeen = false
    this.windowlessTicks = 0
    this.calmChecks = 0
    this.pauseTicks = 0
    const pids = `rootPid=${this.root.pid} adoptedPid=${pid} descendants=${descendants.join(',')}`
    loggerGet().info(`Native bootstrap handoff: ${pids}`)
    this.parts.onHandoff(pid)
    return true
  }

  private async tick() {
    if (this.isEnded || this.isTicking || this.isHandingOff) return
    this.isTicking = true
    try {
      this.parts.output.errorsLog()
      const isRootGone = this.pid === this.root.pid && (this.root.exitCode !== null || this.root.signalCode !== null)
      if (isRootGone || !processAlive(this.pid)) {
        loggerGet().warn(`Game process watchdog finalized pid=${this.pid} for ${this.parts.exe}`)
        await this.processEnded('watchdog')
      } else if (this.pauseTicks > 0) this.pauseTicks--
      else if (process.platform === 'win32') await this.backgroundCheck()
    } catch (error) {
      loggerGet().warn(`Game process watchdog: ${(error as Error).message}`)
    } finally {
      this.isTicking = false
    }
  }

  /** A game that had a window and lost it for long does not end by itself any more. */
  private async backgroundCheck() {
    // An interpreter that waits for the game has no window of its own.
    const isWaiting = this.parts.command.target !== undefined && this.pid === this.root.pid
    const hasWindow = isWaiting ? null : await processHasMainWindowWindows(this.pid)
    if (hasWindow) {
      this.isWindowSeen = true
      return this.allIsWell()
    }
    if (this.hasStarters) await this.family.look()
    if (isWaiting) return this.allIsWell()
    if (await this.isIdUsedAgain()) return this.processEnded('watchdog')
    if (hasWindow === null || !this.isWindowSeen) return
    this.windowlessTicks++
    if (this.windowlessTicks < WINDOWLESS_TICKS_MAX || Date.now() - this.killedAt < KILL_PAUSE_MS) return
    if (await this.isHidden()) this.allIsWell()
    else await this.backgroundKill()
  }

  /** PowerShell takes time from the game, so it is asked more and more rarely. */
  private allIsWell() {
    this.windowlessTicks = 0
    this.pauseTicks = Math.min(this.calmChecks++, PAUSE_TICKS_MAX)
  }

  /** Launchers hide while their game runs, and come back after it. Without an answer from Windows, this may be one. */
  private async isHidden(): Promise<boolean> {
    if (!(await this.family.look())) return true
    const others = this.family.living.filter((pid) => pid !== this.pid)
    return others.length > 0 && (await processHasMainWindowWindows(...others)) !== false
  }

  /** The exit event of an adopted process goes to its parent, so another one may have got its id unnoticed. */
  private async isIdUsedAgain(): Promise<boolean> {
    if (!this.adoptedStartedAt || !this.pid) return false
    const startedAt = await processStartedAtGet(this.pid)
    return startedAt !== undefined && startedAt !== this.adoptedStartedAt
  }

  private async backgroundKill() {
    this.killedAt = Date.now()
    const { exe } = this.parts
    loggerGet().warn(
      `Game process stuck in background, force-killing pid=${this.pid} emulator=${exe} noWindowTicks=${this.windowlessTicks}`,
    )
    this.isKilling = true
    await killProcessTreeWindows(this.pid)
    this.isKilling = false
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
