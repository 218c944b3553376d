/*
 * Shows two tabs of randomly chosen collections, with the open tab kept in the query string
 * instead of in component state. The query picks one of two fixed requests, and both go through
 * the same loader. The answer passes to a shared list component, which settles failure, emptiness
 * and waiting before it calls the tab's own function for each item.
 */
import { useNavigate, useSearchParams } from 'react-router'
import { countText } from '../../../common/countText'
import { CollectionType } from '../../../common/enumerations'
import type { Collection } from '../../../common/records'
import { ActionButton } from '../../kit/ComponentKit'
import { CoverCard } from '../../kit/covers/CoverCard'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { EmptyState } from '../../kit/EmptyState'
import { SectionHeader, ViewAllButton } from '../../kit/SectionHeader'
import { Skeleton } from '../../kit/Skeleton'
import { Tabs } from '../../kit/Tabs'
import { collectionsRandomLoader } from '../../state/games/dashboardLoaders'
import { type Loaded, useLoaded } from '../../state/loader/useLoaded'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionTile } from '../cards/CollectionTile'

type DiscoverTab = 'collections' | 'franchises'

const tabs: { key: DiscoverTab; label: string }[] = [
  { key: 'collections', label: 'Collections' },
  { key: 'franchises', label: 'Franchises' },
]

/**
 * Each limit serves twice: as the size of the request and as the number of placeholders, so 16
 * tiles or 40 rows stand in while loading.
 */
const COLLECTIONS = { type: CollectionType.COLLECTION, limit: 16 }
const FRANCHISES = { type: CollectionType.FRANCHISE, limit: 40 }

interface DiscoverTabsSectionProps {
  /** The player has come back, and finds what he saw before. */
  isReturning: boolean
}

/** A random selection of the curated collections and franchises, another one on each visit. */
export function DiscoverTabsSection({ isReturning }: DiscoverTabsSectionProps) {
  const [query] = useSearchParams()
  // Any other value, or none, means the collections tab.
  const isFranchises = query.get('tab') === 'franchises'
  // The router's own function changes the query of this page, while the one from the history hook
  // below opens other pages.
  const navigateTo = useNavigate()
  const { navigate } = useHistoryNavigate()
  // Infinity accepts a held selection however old it is, so a returning player sees the same one.
  // With 0 a held selection is already too old, and a new one is drawn.
  const maxAgeMs = isReturning ? Number.POSITIVE_INFINITY : 0
  const discovered = useLoaded(collectionsRandomLoader, isFranchises ? FRANCHISES : COLLECTIONS, { maxAgeMs })

  // The check for the open tab must come before the clearing. With franchises open, a click on
  // franchises compares true with true and ends here, while a click on collections compares false
  // with true and goes on.
  const tabOpen = (tab: DiscoverTab) => {
    // Nothing would load what is forgotten under the tab that stays.
    if ((tab === 'franchises') === isFranchises) return
    // Must come before the query changes: for a returning player a held selection of any age would
    // do, and the newly opened tab could show an old one.
    collectionsRandomLoader.clear()
    // The tab stands in the address, so that the player comes back to it.
    navigateTo({ search: tab === 'franchises' ? '?tab=franchises' : '' }, { replace: true })
  }
  return (
    <section aria-label="Discover">
      <SectionHeader title="Discover Collections & Franchises" />
      <Tabs
        tabsStripOnly
        tabSize="compact"
        className="mt-3 mb-4"
        tabs={tabs}
        activeTab={isFranchises ? 'franchises' : 'collections'}
        onTabChange={tabOpen}
        tabsTrailing={
          !isFranchises && (
            <ViewAllButton
              viewAllLabel="View all collections"
              onClick={() => navigate('/library/discover-collections/')}
            />
          )
        }
      />
      {isFranchises ? (
        <Discovered
          discovered={discovered}
          what="franchises"
          className="franchise-flow"
          placeholder={<Skeleton className="h-22" />}
          placeholders={FRANCHISES.limit}
        >
          {(franchise) => (
            <FranchiseRow
              key={franchise.id}
              franchise={franchise}
              onOpen={() => navigate(`/library/collections?id=${encodeURIComponent(franchise.id)}`)}
            />
          )}
        </Discovered>
      ) : (
        <Discovered
          discovered={discovered}
          what="collections"
          className="cover-flow [--cover-width:150px]"
          placeholder={
            <CoverCard isLoading picture={null} title="" aspectRatio="aspect-3/4" over=" " onOpen={() => undefined} />
          }
          placeholders={COLLECTIONS.limit}
        >
          {(collection) => (
            <CollectionTile
              key={collection.id}
              collection={collection}
              imageUrl={collection.urlFrontCover}
              onClick={() => navigate(collectionHref(collection))}
            />
          )}
        </Discovered>
      )}
    </section>
  )
}

/**
 * The id is encoded so that it stays one parameter: "a&b" without a scope gives
 * "id=a%26b&scope=discover". Every scope other than "user" is written as "discover".
 */
const collectionHref = ({ id, scope }: Collection) =>
  `/library/collections?id=${encodeURIComponent(id)}&scope=${scope === 'user' ? 'user' : 'discover'}`

interface DiscoveredProps {
  discovered: Loaded<Collection[]>
  what: 'collections' | 'franchises'
  className: string
  placeholder: React.ReactNode
  placeholders: number
  /**
   * Called for each collection by map, so the element it returns has to carry its own key.
   */
  children: (collection: Collection) => React.ReactNode
}

/**
 * The order of the checks matters. A held value wins over an error, so a failed reload does not
 * wipe the list.
 */
function Discovered({ discovered, what, className, placeholder, placeholders, children }: DiscoveredProps) {
  const { value, isLoading, error, retry } = discovered
  // No value and no load under way means that the load has failed.
  if (!value && !isLoading)
    return (
      <EmptyState
        title={`Could not load ${what}.`}
        text={error}
        action={<ActionButton onClick={retry}>Try again</ActionButton>}
      />
    )
  // Reached with an undefined value too, while loading. The optional chain keeps that case from
  // being taken for an empty list.
  if (value?.length === 0)
    return (
      <EmptyState
        title={`No ${what} found`}
        text={`${what === 'franchises' ? 'Franchises' : 'Collections'} with 2+ games will appear here when available.`}
      />
    )
  // Without a value, only a running load is left at this point, hence the placeholders.
  return (
    <div className={className}>
      {/* biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all the same. */}
      {value ? value.map(children) : Array.from({ length: placeholders }, (_, at) => <div key={at}>{placeholder}</div>)}
    </div>
  )
}

const FranchiseRow = ({ franchise, onOpen }: { franchise: Collection; onOpen: () => void }) => (
  <button type="button" className="franchise-row" onClick={onOpen}>
    <span className="franchise-picture">
      <CoverPicture source={franchise.urlFrontCover} alt={franchise.name} placeholder={<span aria-hidden>🎮</span>} />
    </span>
    <span className="min-w-0">
      <span className="block truncate font-semibold text-bright text-sm">{franchise.name}</span>
      <span className="text-steel text-xs">{franchiseText(franchise.gameCount)}</span>
    </span>
  </button>
)

/**
 * The noun follows the number: 1 gives "1 game in franchise".
 */
const franchiseText = (count: number) => `${countText(count, 'game')} in franchise`
