import { useEffect } from 'react'
import { create } from 'zustand'

/** How many things lie over the running game that the player's screen has not opened itself, such as a tracker's map. */
const useGameCoverStore = create(() => ({ count: 0 }))

/** While it is mounted, the game is paused as under the player's own panels. */
export function useGameCover(): void {
  useEffect(() => {
    const change = (by: number) => useGameCoverStore.setState(({ count }) => ({ count: count + by }))
    change(1)
    return () => change(-1)
  }, [])
}

export const useIsGameCovered = (): boolean => useGameCoverStore(({ count }) => count > 0)
