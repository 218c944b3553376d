/**
 * Types reading a log by its kind and adding a message at a level.
 */
export type LogKind = 'error' | 'combined'

export interface LoggerCalls {
  logsGet(kind: LogKind): Promise<string>
  logAdd(level: string, message: string): Promise<void>
}
