// The core's logger. It writes synchronously, so that the last entries before a crash are in the file.
import { closeSync, existsSync, mkdirSync, openSync, truncateSync, writeSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { join } from 'node:path'
import type { ServiceOf } from '../../common/channel/ChannelCalls'
import type { LoggerCalls } from '../../common/channel/logger'
import { monotonicClock } from './monotonicClock'

type LogLevel = 'error' | 'warn' | 'info'

const ALL_LEVELS: readonly LogLevel[] = ['error', 'warn', 'info']
const LOG_FILES: Readonly<Record<string, readonly LogLevel[]>> = { error: ['error'], combined: ALL_LEVELS }
const LINES_SHOWN = 200

interface LogOutput {
  levels: readonly LogLevel[]
  file: number
}

export class LoggerApi implements ServiceOf<LoggerCalls> {
  private seq = 0
  private outputs: LogOutput[]
  private readonly now = monotonicClock()

  constructor(private readonly userDataFolder: string) {
    mkdirSync(join(userDataFolder, 'logs'), { recursive: true })
    this.outputs = this.outputsOpen()
  }

  info(message: string) {
    this.entryWrite('info', message)
  }

  warn(message: string) {
    this.entryWrite('warn', message)
  }

  error(message: string) {
    this.entryWrite('error', message)
  }

  /** Ignores its text: worker jobs log at this level, too, but no file keeps it. */
  debug(_message: string) {}

  /** The last lines of "error" or "combined". */
  async logsGet(kind: string): Promise<string> {
    if (!Object.hasOwn(LOG_FILES, kind)) throw new Error(`There is no log "${kind}"`)
    const file = await open(this.pathOf(kind))
    const lines: string[] = []
    for await (const line of file.readLines()) {
      lines.push(line)
      if (lines.length > LINES_SHOWN) lines.shift()
    }
    return lines.join('\n')
  }

  logAdd(level: string, message: string) {
    this.entryWrite(String(level).toLowerCase() === 'error' ? 'error' : 'info', message)
  }

  logsPurge() {
    for (const { file } of this.outputs) closeSync(file)
    this.outputs = []
    for (const path of Object.keys(LOG_FILES).map((kind) => this.pathOf(kind))) if (existsSync(path)) truncateSync(path)
    this.outputs = this.outputsOpen()
    this.info('Log files purged')
  }

  private pathOf(kind: string): string {
    return join(this.userDataFolder, 'logs', `${kind}.log`)
  }

  private outputsOpen(): LogOutput[] {
    return Object.entries(LOG_FILES).map(([kind, levels]) => ({ levels, file: openSync(this.pathOf(kind), 'a') }))
  }

  private entryWrite(level: LogLevel, message: string) {
    const line = `${JSON.stringify({ level, message, timestamp: this.timestampGet(), seq: this.seq++ })}\n`
    try {
      for (const { levels, file } of this.outputs) if (levels.includes(level)) writeSync(file, line)
    } catch (error) {
      // On a full disk, only the log entry is lost.
      console.error(`The log cannot be written: ${error}`, line)
    }
  }

  private timestampGet(): string {
    const now = this.now()
    const milliseconds = Math.floor(now)
    const microseconds = Math.floor((now - milliseconds) * 1000)
    return `${new Date(milliseconds).toISOString().slice(0, -1)}${String(microseconds).padStart(3, '0')}Z`
  }
}

let logger: LoggerApi | null = null

export function initLogger(userDataFolder: string): LoggerApi {
  logger = new LoggerApi(userDataFolder)
  return logger
}

export function loggerGet(): LoggerApi {
  if (!logger) throw new Error('Logger not initialized. Call initLogger() first in background')
  return logger
}
