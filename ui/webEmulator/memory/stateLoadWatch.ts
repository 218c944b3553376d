import type { MemoryEmulator } from './coreMemory'

const loadedAt = new WeakMap<MemoryEmulator, number>()

/** Some cores take a state only with their next picture. */
const SETTLE_MS = 500

export const stateLoadTell = (emulator: MemoryEmulator) => void loadedAt.set(emulator, performance.now())

/**
 * Tells at each call whether the game's memory may have come from a save state since the last call. What differs then
 * did not happen in the game.
 */
export function stateLoadWatchCreate() {
  let lookedAt = Number.NEGATIVE_INFINITY
  return (emulator: MemoryEmulator): boolean => {
    const isLoaded = lookedAt < (loadedAt.get(emulator) ?? Number.NEGATIVE_INFINITY) + SETTLE_MS
    lookedAt = performance.now()
    return isLoaded
  }
}
