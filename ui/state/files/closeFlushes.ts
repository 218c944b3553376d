/** Stores what a part of the UI has not sent to the service yet. */
type CloseFlush = () => Promise<void>

const flushes = new Set<CloseFlush>()

/**
 * Has `flush` run before the window closes, which waits for it only a few seconds. Returns a function that removes it.
 */
export function closeFlushRegister(flush: CloseFlush): () => void {
  flushes.add(flush)
  return () => void flushes.delete(flush)
}

export async function closeFlushesRun(): Promise<void> {
  const results = await Promise.allSettled([...flushes].map((flush) => flush()))
  for (const result of results) {
    if (result.status === 'rejected') console.warn('userFileData flush on app close failed:', result.reason)
  }
}
