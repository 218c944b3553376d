/*
 * Chooses between an empty notice, the timeline and the cover grid for a collection. The tab comes
 * from the page's store and the games from the `collection` prop. For a `STATS` collection the
 * system is derived from the slug, and its filters are loaded so that the grid can size its cards
 * by them.
 */
import { useEffect } from 'react'
import { EmptyState } from '../../kit/EmptyState'
import { PixelPicture } from '../../kit/PixelPicture'
import { useCollectionPageStore } from '../../state/collections/CollectionPageStore'
import type { CollectionView } from '../../state/collections/CollectionView'
import { systemCodeFromTopGamesSlug } from '../../state/collections/topGamesSlug'
import { useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { type CollectionGameClick, CollectionGameGrid } from './CollectionGameGrid'
import { CollectionTimeline } from './CollectionTimeline'

interface CollectionGamesProps {
  collection: CollectionView
  onGameClick: CollectionGameClick
}

/** The games of the collection in the chosen view. */
export function CollectionGames({ collection, onGameClick }: CollectionGamesProps) {
  const activeTab = useCollectionPageStore((state) => state.activeTab)
  const { sourceType, slug, collectionGames } = collection
  // The popular games of a system have the card size that the player chose for that system.
  const isStatsCollection = sourceType === 'STATS'
  // Null for other collections, which makes the effect do nothing and the grid use its default
  // card size.
  const systemCode = isStatsCollection ? systemCodeFromTopGamesSlug(slug) : null
  useEffect(() => {
    // Not awaited: the grid subscribes to the filters itself. The effect must stay above the early
    // returns, as hooks have to run on every render.
    if (systemCode) void useSystemFiltersStore.getState().initSystemFilters(systemCode)
  }, [systemCode])

  // Entries without a `game` do not count: three such entries still give the empty notice, since
  // the grid would filter them all out.
  if (!collectionGames.some(({ game }) => game))
    return <EmptyState picture={<PixelPicture name="cartridge" />} title="There are no games in this collection yet." />
  if (activeTab === 'timeline')
    return <CollectionTimeline collectionGames={collectionGames} onGameClick={onGameClick} />
  return (
    <CollectionGameGrid
      collectionGames={collectionGames}
      onGameClick={onGameClick}
      isStatsCollection={isStatsCollection}
      systemCode={systemCode ?? undefined}
    />
  )
}
