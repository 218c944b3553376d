/*
 * Shows the popular collections as a flow of cover tiles, either as a short section of the
 * dashboard or as a page of its own. One loader serves both; the variant sets how many collections
 * are kept, which header stands above them and what a failure looks like. The states are told
 * apart in order: failed, loaded but empty, and then tiles or their placeholders. A tile opens its
 * collection.
 */
import { useMemo } from 'react'
import type { Collection } from '../../../common/records'
import { CoverCard } from '../../kit/covers/CoverCard'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PageHeader } from '../../kit/PageHeader'
import { SectionHeader } from '../../kit/SectionHeader'
import { popularLoader } from '../../state/collections/popularLoader'
import { orderPopularSystemCollections, popularCollectionLabel } from '../../state/collections/popularSystemCollections'
import { useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionTile } from '../cards/CollectionTile'

/**
 * Both the most tiles that the section shows and the number of its placeholders, so the section
 * does not grow when the tiles arrive.
 */
const POPULAR_SYSTEMS_SECTION_MAX = 7
const POPULAR_SYSTEMS_PAGE_PLACEHOLDERS = 30

interface PopularGamesBySystemProps {
  /** A section of the dashboard has the first systems only. */
  variant?: 'section' | 'page'
}

/** What others play most, for each system a collection: the player's own systems first. */
export function PopularGamesBySystem({ variant = 'section' }: PopularGamesBySystemProps) {
  // The variant defaults to the section, so only the page has to name itself.
  const { navigate } = useHistoryNavigate()
  const { value, isLoading, error, retry } = useLoaded(popularLoader)
  const isSection = variant === 'section'
  // Orders again only when the loaded value or the variant changes. Without a value the result is
  // empty too, which the checks below take as "not loaded". The page passes `undefined` as the
  // maximum, where the section passes 7.
  const collections = useMemo(
    () =>
      value &&
      orderPopularSystemCollections(
        value.collections,
        value.userCodes,
        value.communityCodes,
        isSection ? POPULAR_SYSTEMS_SECTION_MAX : undefined,
      ),
    [value, isSection],
  )
  // After a failed load the page offers to try again, and the dashboard leaves the section out.
  if (!collections && !isLoading)
    return (
      !isSection && (
        <>
          <h1 className="sr-only">Popular Games By System</h1>
          <LoadFailure title="Could not load the popular games." text={error} onRetry={retry} />
        </>
      )
    )
  // True only for a loaded list without entries. While loading, `collections` is undefined, the
  // comparison fails and the placeholders below are drawn.
  if (collections?.length === 0)
    return (
      <EmptyState
        title="No popular games by system found"
        text="Popular games by system will appear here after stats are generated."
      />
    )
  // Also drawn while loading. The header then gets no `onViewAll`, and `??` puts placeholders in
  // place of the missing tiles: 7 in the section, 30 on the page. A value that is already there is
  // shown even if a later load fails, since the failure above requires that there are no
  // collections.
  return (
    <section aria-label="Popular Games By System">
      {isSection ? (
        <SectionHeader
          title="Popular Games By System"
          viewAllLabel="View all popular games by system"
          onViewAll={collections && (() => navigate('/library/popular-games/'))}
        />
      ) : (
        <PageHeader
          variant="accent"
          title="Popular Games By System"
          subTitle="Top community library picks, starting with systems in your collection."
        />
      )}
      <div className="cover-flow mt-3">
        {collections?.map((collection) => (
          <PopularTile
            key={collection.id}
            collection={collection}
            onOpen={() => navigate(`/library/collections?id=${encodeURIComponent(collection.id)}&tab=grid`)}
          />
        )) ?? <Placeholders count={isSection ? POPULAR_SYSTEMS_SECTION_MAX : POPULAR_SYSTEMS_PAGE_PLACEHOLDERS} />}
      </div>
    </section>
  )
}

/**
 * Gives the tile the label made for popular collections and the collection's front cover in the
 * 5:7 shape.
 */
const PopularTile = ({ collection, onOpen }: { collection: Collection; onOpen: () => void }) => (
  <CollectionTile
    collection={collection}
    label={popularCollectionLabel(collection)}
    aspectRatio="aspect-5/7"
    imageUrl={collection.urlFrontCover}
    onClick={onOpen}
  />
)

/**
 * Makes `count` loading cards without picture or title; pressing one does nothing. Their position
 * can serve as the key because the cards are alike and never change places.
 */
const Placeholders = ({ count }: { count: number }) =>
  Array.from({ length: count }, (_, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same.
    <CoverCard key={at} isLoading picture={null} title="" over=" " onOpen={() => undefined} />
  ))
