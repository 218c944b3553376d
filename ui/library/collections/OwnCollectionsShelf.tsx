import { useEffect } from 'react'
import type { UserCollection } from '../../../common/records'
import { gamePictureUrl } from '../../game/GameAssetSelect'
import { CountBadge } from '../../kit/CountBadge'
import { SectionHeader } from '../../kit/SectionHeader'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { collectionItemCount, collectionLabel, customCollections } from '../../state/collections/collectionRecords'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionTile } from '../cards/CollectionTile'
import { useUserCollectionsStore } from '../userCollections/UserCollectionsStore'

const TILE_WIDTH = 150

/** The collections that the player has made himself and that the search of the page leaves. */
export function useOwnCollections(search: string, startingLetter: string): UserCollection[] {
  const collections = useUserCollectionsStore((state) => state.collections)
  const { apiIsOnline } = useAppApiStatus()
  useEffect(() => {
    if (apiIsOnline !== false) void useUserCollectionsStore.getState().loadUserCollections()
  }, [apiIsOnline])
  return customCollections(collections).filter((collection) =>
    isFound(collectionLabel(collection), search, startingLetter),
  )
}

function isFound(name: string, search: string, startingLetter: string): boolean {
  const first = name.trim().charAt(0).toUpperCase()
  const hasLetter = startingLetter === '#' ? !/[A-Z]/.test(first) : first.startsWith(startingLetter)
  return hasLetter && name.toLowerCase().includes(search.trim().toLowerCase())
}

/** Stands above the curated collections, which follow under a heading of their own. */
export function OwnCollectionsShelf({ collections }: { collections: UserCollection[] }) {
  const { navigate } = useHistoryNavigate()
  const items = collections.map((collection) => {
    const { id, collectionGames } = collection
    return {
      id,
      content: (
        <CollectionTile
          collection={{ name: collectionLabel(collection) }}
          imageUrl={gamePictureUrl(collectionGames?.find(({ game }) => game)?.game)}
          overlay={<CountBadge count={collectionItemCount(collection)} className="absolute top-2 right-2" />}
          onClick={() => navigate(`/library/collections?id=${encodeURIComponent(id)}&tab=grid&scope=user`)}
        />
      ),
    }
  })
  return (
    <div className="mb-4">
      <SectionHeader title="Your collections" />
      <HorizontalScrollRow items={items} itemWidth={TILE_WIDTH} gap={16} />
      <div className="mt-6">
        <SectionHeader title="Discover" />
      </div>
    </div>
  )
}
