import type { Game, Id } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { scrollBehaviorGet } from '../../kit/isMotionReduced'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { gameLoad } from '../../state/gameDetails/gameRecords'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useGameHref } from '../useGameHref'
import type { PageRef } from './GameRelatedGames'

const LIMIT = 48

export const relatedGamesLoader = keyedLoaderCreate('[GameRelatedGames] Not loaded', async (gameId: Id) =>
  apiListOrThrow(
    await ipc.apiVantor.userGamesRelatedGet(gameId, { numRelatedGames: LIMIT }),
    'The related games could not be loaded.',
  ),
)

/** The whole records, with all pictures and trailers. */
export const relatedGameDetailsLoader = keyedLoaderCreate('[RelatedGamePreview] Not loaded', gameLoad)

/** Puts a related game in the place of the page's game. The steps to the neighbours keep their order. */
export function useRelatedGameOpen(gamePageRef: PageRef) {
  const { navigate } = useHistoryNavigate()
  const gameHref = useGameHref()
  return ({ id, systemCode }: Game) => {
    gamePageRef.current?.scrollIntoView({ behavior: scrollBehaviorGet() })
    const anchorGameId = useGameDetailsStore.getState().collectionNavContext?.anchorGameId ?? id
    navigate(gameHref(id, systemCode, anchorGameId))
  }
}
