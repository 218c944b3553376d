/*
 * Loads the player's own collections, filters them like the list below and shows them as a row of
 * tiles. The hook reads the shared user collections store, asks it to load, and returns the
 * matches together with a retry function when the load brought nothing. The component draws what
 * the hook returned, so whoever calls the hook can decide first whether the shelf is worth
 * showing.
 */
import { useEffect, useState } from 'react'
import type { UserCollection } from '../../../common/records'
import { gamePictureUrl } from '../../game/GameAssetSelect'
import { TextButton } from '../../kit/ComponentKit'
import { CountBadge } from '../../kit/CountBadge'
import { SectionHeader } from '../../kit/SectionHeader'
import { HorizontalScrollRow } from '../../kit/shelf/HorizontalScrollRow'
import { collectionItemCount, collectionLabel, customCollections } from '../../state/collections/collectionRecords'
import { useAppApiStatus } from '../../state/connection/AppApiStatusProvider'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionTile } from '../cards/CollectionTile'
import { useUserCollectionsStore } from '../userCollections/UserCollectionsStore'

const TILE_WIDTH = 150

interface OwnCollections {
  /** Those that the player has made himself and that the search of the page leaves. */
  collections: UserCollection[]
  /** Missing while nothing has failed. */
  retry?: () => void
}

export function useOwnCollections(search: string, startingLetter: string): OwnCollections {
  const { collections, loading, loaded } = useUserCollectionsStore()
  // Tells a store that has not been asked yet from one whose load came to nothing, as both are
  // empty and not loaded.
  const [hasAsked, setHasAsked] = useState(false)
  const { apiIsOnline } = useAppApiStatus()
  // `void` makes this return undefined. React would otherwise receive the promise as the effect's
  // cleanup. The same function serves as the retry.
  const load = () =>
    void useUserCollectionsStore
      .getState()
      .loadUserCollections()
      .then(() => setHasAsked(true))
  // biome-ignore lint/correctness/useExhaustiveDependencies: a service that is back is asked again.
  useEffect(load, [apiIsOnline])
  // Needs all four signs. A player without collections has `loaded` set and gets no failure
  // notice, and collections still held in the store keep it away too.
  const hasFailed = hasAsked && !loaded && !loading && collections.length === 0
  return {
    collections: customCollections(collections).filter((collection) =>
      isFound(collectionLabel(collection), search, startingLetter),
    ),
    // Where the whole service is out of reach, the list below says so.
    retry: hasFailed && apiIsOnline !== false ? load : undefined,
  }
}

/**
 * Both filters have to agree. An empty search and an empty letter let every name through, since
 * each string includes and starts with the empty one.
 */
function isFound(name: string, search: string, startingLetter: string): boolean {
  const first = name.trim().charAt(0).toUpperCase()
  // '#' gathers whatever does not begin with A to Z: '1942' belongs there, and so does a name
  // beginning with 'É'. With the letter 'R', 'rainy days' is found because its first character was
  // raised to a capital.
  const hasLetter = startingLetter === '#' ? !/[A-Z]/.test(first) : first.startsWith(startingLetter)
  return hasLetter && name.toLowerCase().includes(search.trim().toLowerCase())
}

/** Stands above the curated collections, which follow under a heading of their own. */
export function OwnCollectionsShelf({ collections, retry }: OwnCollections) {
  const { navigate } = useHistoryNavigate()
  // The cover comes from the first entry that has a game, so entries without one are passed over.
  // If none has a game, the picture helper is given undefined.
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
  // The closing 'Discover' heading is drawn here because the grid below has none of its own; it
  // appears and goes with the shelf.
  return (
    <div className="mb-4">
      <SectionHeader title="Your collections" />
      {retry && (
        <p role="status" className="mt-3 text-sm">
          Your collections could not be loaded. <TextButton onClick={retry}>Try again</TextButton>
        </p>
      )}
      <HorizontalScrollRow items={items} itemWidth={TILE_WIDTH} gap={16} />
      <div className="mt-6">
        <SectionHeader title="Discover" />
      </div>
    </div>
  )
}
