import { useSearchParams } from 'react-router'
import type { Id } from '../../common/records'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'

/** Where another game is shown on this page, in the order of the same collection. */
export function useGameHref(): (gameId: Id, systemCode: string, anchorGameId: Id) => string {
  const [shown] = useSearchParams()
  return (gameId, systemCode, anchorGameId) => {
    const query = new URLSearchParams({ id: gameId, code: systemCode })
    const context = useGameDetailsStore.getState().collectionNavContext
    if (context) {
      query.set('collectionId', context.collectionId)
      const scope = shown.get('collectionScope')
      // Without it, the player's own collection is not found when the page is opened again.
      if (scope) query.set('collectionScope', scope)
      query.set('collectionAnchorId', anchorGameId)
    }
    return `/library/games/game?${query}`
  }
}
