import { useCallback, useEffect, useState } from 'react'
import type { UserGame } from '../../../common/records'
import { EditGameModal } from '../../gamePage/edit/EditGameModal'
import { focusHolder } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'
import { CoverCard } from '../../kit/covers/CoverCard'
import { CoverGrid } from '../../kit/covers/CoverGrid'
import { LoadFailure } from '../../kit/LoadFailure'
import { LIBRARY_CARD_GAP, libraryCardDimensions } from '../../state/games/cardSizes'
import { pagesAround } from '../../state/games/PagedGames'
import { usePagedUserGames } from '../../state/games/PagedUserGamesProvider'
import { useSystemFilters } from '../../state/games/SystemFiltersStore'
import { useSystemCode } from '../../state/games/useSystemCode'
import { useIsLate } from '../../state/loader/useIsLate'
import { LibraryAiCover } from '../aiCover/LibraryAiCover'
import { useUserCollectionsStore } from '../userCollections/UserCollectionsStore'
import { LibraryGameCard } from './LibraryGameCard'
import { SystemGamesEmptyState } from './SystemGamesEmptyState'
import { UnmatchDialog } from './UnmatchDialog'
import { useGameMatchOpen } from './useGameMatchOpen'

/** Placeholder cards while the first page of games loads. */
const PLACEHOLDERS = 60
const PLACEHOLDERS_AFTER_MS = 250
const COLLECTIONS_DELAY_MS = 600

interface LibraryGameGridProps {
  /** A notice above the grid says why there is nothing yet. */
  suppressEmptyState?: boolean
}

/** The covers of a system, of which only those near the view exist. */
export function LibraryGameGrid({ suppressEmptyState = false }: LibraryGameGridProps) {
  const systemCode = useSystemCode()
  const { cardSize, cardAspectRatio, cardType } = useSystemFilters(systemCode)
  const { cardWidth, cardHeight, imageWidth, imageHeight } = libraryCardDimensions(cardSize, cardAspectRatio, cardType)
  const games = usePagedUserGames()
  const { loading, total, error, getGameAtIndex } = games
  const [gameToUnmatch, setGameToUnmatch] = useState<UserGame | null>(null)
  const [gameToDraw, setGameToDraw] = useState<UserGame | null>(null)
  const [gameEdited, setGameEdited] = useState<{ gameId: string; initialTabId?: string } | null>(null)
  const gameMatchOpen = useGameMatchOpen()
  const canAskFavorite = useCollectionsLoad(!loading)
  const isLate = useIsLate(loading, PLACEHOLDERS_AFTER_MS)
  useCardMenuKey()

  const editTitles = useCallback(({ gameId }: UserGame) => setGameEdited({ gameId }), [])
  const editCover = useCallback(({ gameId }: UserGame) => setGameEdited({ gameId, initialTabId: 'front-cover' }), [])

  const renderCell = useCallback(
    (index: number) => {
      const userGame = getGameAtIndex(index)
      if (!userGame)
        return <CoverCard isLoading picture={null} title="" aspectRatio={cardAspectRatio} onOpen={() => undefined} />
      return (
        <LibraryGameCard
          key={userGame.id}
          userGame={userGame}
          aspectRatio={cardAspectRatio}
          canAskFavorite={canAskFavorite}
          onEditLibraryEntry={editTitles}
          onEditAssets={editCover}
          onMatchCatalog={gameMatchOpen}
          onUnmatchCatalog={setGameToUnmatch}
          onCoverModify={setGameToDraw}
        />
      )
    },
    [getGameAtIndex, cardAspectRatio, canAskFavorite, gameMatchOpen, editTitles, editCover],
  )

  const onVisibleRange = (first: number, last: number, scrollTop: number) => {
    if (games.isInitialLoading()) return
    const page = (index: number) => Math.floor(index / games.limit) + 1
    games.saveScrollState(scrollTop, page(first))
    games.loadPages(pagesAround(page(first), page(last)))
  }

  if (error !== null)
    return (
      <LoadFailure className="h-full" title="Your games could not be loaded" text={error} onRetry={games.refresh} />
    )
  // Placeholders that show for a moment only would flicker, and would delay the covers.
  if (loading && !isLate) return null
  if (!loading && total === 0) return suppressEmptyState ? null : <SystemGamesEmptyState />
  return (
    <>
      <CoverGrid
        // Mounts the grid anew when the games are there: placeholders have no scroll position to restore.
        key={String(loading)}
        count={loading ? PLACEHOLDERS : total}
        cellWidth={cardWidth}
        cellHeight={cardHeight}
        gap={LIBRARY_CARD_GAP}
        growth={imageHeight / imageWidth}
        renderCell={renderCell}
        onVisibleRange={onVisibleRange}
        initialScrollTop={loading ? 0 : games.getSavedScrollOffset()}
      />
      <EditGameModal
        isOpen={gameEdited !== null}
        {...gameEdited}
        onClose={() => setGameEdited(null)}
        onUserGameUpdated={(userGame) => games.mergeUserGameByGameId(userGame.gameId, userGame)}
        onCatalogOwnershipLost={(gameId) => {
          games.removeUserGameByGameId(gameId)
          // The files of the removed game may have brought another game into the list.
          games.refresh()
        }}
      />
      <UnmatchDialog userGame={gameToUnmatch} onClose={() => setGameToUnmatch(null)} />
      <LibraryAiCover
        userGame={gameToDraw}
        onClose={() => setGameToDraw(null)}
        onUserGameChange={games.mergeUserGameByGameId}
      />
    </>
  )
}

/**
 * Loads the player's collections after the first covers, which they would delay. Returns true once cards may ask for
 * the favourite flags that the collections did not bring.
 */
function useCollectionsLoad(isDue: boolean): boolean {
  const [isDone, setIsDone] = useState(false)
  useEffect(() => {
    if (!isDue) return
    const load = () => useUserCollectionsStore.getState().loadUserCollections()
    const timer = setTimeout(() => void load().then(() => setIsDone(true)), COLLECTIONS_DELAY_MS)
    return () => clearTimeout(timer)
  }, [isDue])
  return isDone
}

/** The menu key of keyboard and gamepad opens the actions of the game that has the focus. */
function useCardMenuKey(): void {
  useInputScope((action) => {
    const actions = focusHolder()?.closest('[data-cell]')?.querySelector<HTMLElement>('[title="Actions"]')
    if (action !== 'menu' || !actions) return false
    actions.click()
    return true
  })
}
