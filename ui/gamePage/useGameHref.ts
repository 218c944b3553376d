import { useSearchParams } from 'react-router'
import type { Id } from '../../common/records'
import { gamePageUrl } from '../game/gamePageUrl'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'

/** Where another game is shown on this page, in the order of the same collection. */
export function useGameHref(): (gameId: Id, systemCode: string, anchorGameId: Id) => string {
  const [shown] = useSearchParams()
  return (gameId, systemCode, anchorGameId) => {
    const { collectionNavContext: context } = useGameDetailsStore.getState()
    const collection = context && {
      collectionId: context.collectionId,
      collectionScope: shown.get('collectionScope'),
      collectionAnchorId: anchorGameId,
    }
    return gamePageUrl({ id: gameId, systemCode }, collection)
  }
}
