import { useCallback } from 'react'
import { raGameLookupLoader } from '../../state/achievements/useRaGameLookup'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/** Opens the page of a game that is known by its RetroAchievements id. A game that is not linked has none. */
export function useRaAppGameOpen() {
  const { navigate } = useHistoryNavigate()
  return useCallback(
    async (raGameId: number) => {
      if (raGameLookupLoader.stateGet({ raGameId }).isLoading) return
      // The loader logs a failure, and the next press asks again.
      const lookup = await raGameLookupLoader.load({ raGameId }).catch(() => null)
      const id = lookup?.raGame?.gameId
      if (id) navigate(`/library/games/game?id=${encodeURIComponent(id)}`)
    },
    [navigate],
  )
}
