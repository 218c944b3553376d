import { create } from 'zustand'
import { accountStoreRegister } from '../account/accountStores'

interface NavHistoryState {
  /** In-app locations with their query, oldest first; "back" returns to the last. */
  history: string[]
  /** The same for "forward". */
  forwardHistory: string[]
  /** The game last opened from a card or stepped to. */
  anchorGameId: string | null
  pushNavHistory(location: string): void
  popNavHistory(): string | null
  pushForwardHistory(location: string): void
  popForwardHistory(): string | null
  clearForwardHistory(): void
  clearNavHistory(): void
  setAnchorGameId(gameId: string | null): void
}

export const useNavHistoryStore = create<NavHistoryState>()((set, get) => {
  const push = (list: 'history' | 'forwardHistory', location: string) => set({ [list]: [...get()[list], location] })
  const pop = (list: 'history' | 'forwardHistory') => {
    const location = get()[list].at(-1)
    if (location === undefined) return null
    set({ [list]: get()[list].slice(0, -1) })
    return location
  }
  return {
    history: [],
    forwardHistory: [],
    anchorGameId: null,
    pushNavHistory: (location) => push('history', location),
    popNavHistory: () => pop('history'),
    pushForwardHistory: (location) => push('forwardHistory', location),
    popForwardHistory: () => pop('forwardHistory'),
    clearForwardHistory: () => set({ forwardHistory: [] }),
    clearNavHistory: () => set({ history: [], forwardHistory: [] }),
    setAnchorGameId: (anchorGameId) => set({ anchorGameId }),
  }
})

// The next player must not step back into the games and collections of the last one.
accountStoreRegister(() => useNavHistoryStore.setState({ history: [], forwardHistory: [], anchorGameId: null }))
