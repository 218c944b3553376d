/** Writes one line into the program's log files. A line that cannot be written is no reason to fail. */
export function shellLogAdd(level: 'error' | 'combined', text: string): void {
  ipc.apiLogger.logAdd(level, text).catch((error) => console.error('[Log] A line could not be logged:', text, error))
}
