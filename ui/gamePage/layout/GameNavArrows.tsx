import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useEffect } from 'react'
import type { UserGame } from '../../../common/records'
import { IconButton } from '../../kit/buttons/IconButton'
import { Skeleton } from '../../kit/Skeleton'
import { navButtonsUsageRecord } from '../../state/achievements/usageEvents'
import { type NavDirection, useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { prefetchGameTrailer } from '../../state/gameDetails/trailerPrefetch'
import { libraryQueryOf } from '../../state/games/SystemFilters'
import { useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useGameHref } from '../useGameHref'

interface GameNavArrowsProps {
  userGame?: UserGame | null
  isLoading?: boolean
}

const steps = [
  { direction: 'prev', label: 'Previous game', Icon: ChevronLeft, neighbour: 'prevGameId' },
  { direction: 'next', label: 'Next game', Icon: ChevronRight, neighbour: 'nextGameId' },
] as const

/** Lead to the neighbours in the order in which the player came to the game: that of a collection or of his library. */
export function GameNavArrows({ userGame = null, isLoading = false }: GameNavArrowsProps) {
  const details = useGameDetailsStore()
  const { game, collectionNavContext: context, isLoadingNav } = details
  const { navigate } = useHistoryNavigate()
  const gameHref = useGameHref()
  const gameId = userGame?.gameId ?? game?.id
  const systemCode = userGame?.systemCode ?? game?.systemCode
  // A game outside the library has neighbours only in a collection.
  const hasNeighbours = !isLoading && Boolean(userGame || (context && game))
  useNeighboursLoad(hasNeighbours ? gameId : undefined, systemCode)

  if (!isLoading && !hasNeighbours) return null
  if (isLoading)
    return (
      <div className="game-nav">
        {steps.map(({ direction }) => (
          <Skeleton key={direction} className="size-10" />
        ))}
      </div>
    )

  const step = (direction: NavDirection, neighbourId: string) => {
    const code = context?.orderedGames.find((entry) => entry.gameId === neighbourId)?.systemCode ?? systemCode
    if (!code) return
    navButtonsUsageRecord()
    details.setNavDirection(direction)
    details.setCollectionNavAnchor(neighbourId)
    // Loads the game before the navigation, which takes a moment.
    void details.fetchGameData(neighbourId)
    navigate(gameHref(neighbourId, code, neighbourId))
  }
  return (
    <div className="game-nav">
      {steps.map(({ direction, label, Icon, neighbour }) => {
        const neighbourId = details[neighbour]
        return (
          <IconButton
            key={direction}
            label={label}
            className="game-nav-button"
            disabled={isLoadingNav || !neighbourId}
            onPointerEnter={() => prefetchGameTrailer(neighbourId)}
            onFocus={() => prefetchGameTrailer(neighbourId)}
            onClick={() => neighbourId && step(direction, neighbourId)}
          >
            <Icon aria-hidden />
          </IconButton>
        )
      })}
    </div>
  )
}

/** Has the store load the neighbours of the page's game, as long as there is one. */
export function useNeighboursLoad(gameId: string | undefined, systemCode: string | undefined) {
  const context = useGameDetailsStore((state) => state.collectionNavContext)
  const currentGameId = useGameDetailsStore((state) => state.currentGameId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another order has other neighbours, and whoever turns back before the next game has come has lost those of this one.
  useEffect(() => {
    if (!gameId || !systemCode) return
    let isCurrent = true
    const { initSystemFilters, getFilters } = useSystemFiltersStore.getState()
    void initSystemFilters(systemCode).then(() => {
      if (!isCurrent) return
      const filters = getFilters(systemCode)
      const query = { ...libraryQueryOf(systemCode, filters), sortBy: filters.sortBy }
      void useGameDetailsStore.getState().fetchGameNavigation(gameId, query)
    })
    return () => {
      isCurrent = false
    }
  }, [gameId, systemCode, context, currentGameId])
}
