/*
 * What the UI holds of the signed-in player lives in many stores. Each of them registers here once; the session empties
 * them all when the player signs out or another one signs in, and answers to calls made before that are dropped.
 */
const clears = new Set<() => void>()
let epoch = 0

/** Has `clear` called whenever the account changes. Call it once, where the store is created. */
export function accountStoreRegister(clear: () => void): void {
  clears.add(clear)
}

/**
 * Taken before a call to the service, it tells afterwards whether the answer still belongs to the signed-in account:
 * `const isCurrent = accountGuard(); const answer = await …; if (!isCurrent()) return`.
 */
export function accountGuard(): () => boolean {
  const epochAtStart = epoch
  return () => epochAtStart === epoch
}

/** Empties every account-bound store. For the session only. */
export function accountStoresClear(): void {
  epoch++
  for (const clear of clears) {
    try {
      clear()
    } catch (error) {
      // One store that fails must not keep the last player's data in the others.
      console.error('[AccountStores] A store could not be emptied:', error)
    }
  }
}
