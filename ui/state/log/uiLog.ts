// Taken before `errorsLog` has `console.error` write into the log: a failing logger would log its own failures for
// ever.
const consoleError = console.error

/** Writes one line into the program's log files. A line that cannot be written is no reason to fail. */
export function uiLogAdd(level: 'error' | 'combined', text: string): void {
  ipc.apiLogger.logAdd(level, text).catch((error) => consoleError('[Log] A line could not be logged:', text, error))
}
