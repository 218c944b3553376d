import { create } from 'zustand'

interface RaSessionStatusState {
  /** Whether the site has achievements for the game, from its answer to the core. Missing until it has answered. */
  byRaGameId: Partial<Record<number, 'supported' | 'unsupported'>>
}

export const useRaSessionStatusStore = create<RaSessionStatusState>()(() => ({ byRaGameId: {} }))

export const raSessionStatusSet = (raGameId: number, status: 'supported' | 'unsupported'): void =>
  useRaSessionStatusStore.setState(({ byRaGameId }) => ({ byRaGameId: { ...byRaGameId, [raGameId]: status } }))

export const raSessionStatusReset = (): void => useRaSessionStatusStore.setState({ byRaGameId: {} })

export const raSessionStatusGet = (raGameId: number) => useRaSessionStatusStore.getState().byRaGameId[raGameId]
