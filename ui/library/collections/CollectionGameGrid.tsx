import { useCallback, useMemo } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import type { Game, Id } from '../../../common/records'
import { CollectionGameCard } from '../../game/CollectionGameCard'
import { CoverGrid } from '../../kit/covers/CoverGrid'
import type { CollectionEntry } from '../../state/collections/CollectionView'
import type { CollectionNavContext } from '../../state/gameDetails/GameDetailsStore'
import { LIBRARY_CARD_GAP, LIBRARY_GRID_GAP, libraryCardDimensions } from '../../state/games/cardSizes'
import { useSystemFilters } from '../../state/games/SystemFiltersStore'
import { useScrollPlace } from '../../state/navigation/screenPlaces'

/** Called with the pressed game and with all games in the order in which they are shown. */
export type CollectionGameClick = (
  gameId: Id,
  systemCode: string,
  orderedGames: CollectionNavContext['orderedGames'],
) => void

interface CollectionGameGridProps {
  collectionGames: CollectionEntry[]
  onGameClick: CollectionGameClick
  /** Titles stand below the covers also where the system's cards have none. */
  isStatsCollection?: boolean
  /** Gives the cards the size that the player has chosen for this system. */
  systemCode?: SystemCodeType
  targetColumns?: number
}

const CARD_DEFAULT = { cardWidth: 170, cardHeight: 262, growth: 7 / 5, aspectRatio: 'aspect-5/7' }

/** The games of a collection as covers, from the oldest to the newest. */
export function CollectionGameGrid({
  collectionGames,
  onGameClick,
  isStatsCollection = false,
  systemCode,
  targetColumns,
}: CollectionGameGridProps) {
  const entries = useMemo(() => collectionGamesByYear(collectionGames), [collectionGames])
  const { cardWidth, cardHeight, growth, aspectRatio } = useCardSize(systemCode)
  const [scrollTop, scrollTopSave] = useScrollPlace()
  const renderCell = useCallback(
    (index: number) => {
      const entry = entries[index]!
      return (
        <CollectionGameCard
          collectionGame={entry}
          aspectRatio={aspectRatio}
          footerLabel={isStatsCollection ? entry.game.title || 'Unknown Game' : undefined}
          onGameClick={(gameId, systemCode) => onGameClick(gameId, systemCode, gamesOrdered(entries))}
        />
      )
    },
    [entries, aspectRatio, isStatsCollection, onGameClick],
  )
  return (
    <CoverGrid
      count={entries.length}
      cellWidth={cardWidth}
      cellHeight={cardHeight}
      gap={targetColumns ? LIBRARY_GRID_GAP : LIBRARY_CARD_GAP}
      growth={growth}
      targetColumns={targetColumns}
      renderCell={renderCell}
      initialScrollTop={scrollTop}
      onVisibleRange={(_first, _last, top) => scrollTopSave(top)}
    />
  )
}

function useCardSize(systemCode: SystemCodeType | undefined) {
  const { cardSize, cardAspectRatio, cardType } = useSystemFilters(systemCode ?? '')
  if (!systemCode) return CARD_DEFAULT
  const { imageHeight, imageWidth, ...size } = libraryCardDimensions(cardSize, cardAspectRatio, cardType)
  return { ...size, growth: imageHeight / imageWidth, aspectRatio: cardAspectRatio }
}

type GameEntry = CollectionEntry & { game: Game }

/** Undated games come last; games of one year stay in their order. */
export function collectionGamesByYear(entries: CollectionEntry[]): GameEntry[] {
  const year = ({ game }: GameEntry) => (game.year && game.year > 0 ? game.year : Number.MAX_SAFE_INTEGER)
  return entries.filter((entry): entry is GameEntry => Boolean(entry.game)).sort((a, b) => year(a) - year(b))
}

/** The games in the order in which the arrows of the game page go through them. */
export const gamesOrdered = (entries: GameEntry[]): CollectionNavContext['orderedGames'] =>
  entries.filter(({ game }) => game.systemCode).map(({ gameId, game }) => ({ gameId, systemCode: game.systemCode }))
