// As it was before `errorsLog` made it write into the log: a logger that fails must not be told of its own failures.
const consoleError = console.error

/** Writes one line into the program's log files. A line that cannot be written is no reason to fail. */
export function shellLogAdd(level: 'error' | 'combined', text: string): void {
  ipc.apiLogger.logAdd(level, text).catch((error) => consoleError('[Log] A line could not be logged:', text, error))
}
