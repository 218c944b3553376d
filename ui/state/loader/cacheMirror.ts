const WRITE_DELAY_MS = 300

/** Keeps a copy of a store's data on this computer; a burst of changes costs one write. */
export function cacheMirrorCreate(key: 'SYSTEMS_DATA' | 'USER_EMULATORS_DATA' | 'SYSTEMS_AUTO_SAVE') {
  let timer: ReturnType<typeof setTimeout> | undefined
  const write = (value: unknown) => {
    ipc.apiLocalStorage
      .set(key, value)
      .catch((error) => console.error(`[CacheMirror] ${key} could not be written:`, error))
  }
  return {
    writeSoon(value: unknown): void {
      clearTimeout(timer)
      timer = setTimeout(() => write(value), WRITE_DELAY_MS)
    },
    /** Empties the copy at once; a write that still waits is dropped. */
    clear(): void {
      clearTimeout(timer)
      write(null)
    },
  }
}
