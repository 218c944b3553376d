/*
 * Turns the search text in the address into a page of results. The trimmed text is the key under
 * which the loader fetches; its rows are filtered by system, then sorted, then handed to the grid
 * as groups or to the list as one sequence. View mode and sort are held by the outer page, above
 * the part that is keyed by title, so a new search does not discard them. The child components
 * keep none of this state and report changes through callbacks.
 */
import { useCallback, useMemo } from 'react'
import { useSearchParams } from 'react-router'
import type { SystemCodeType } from '../../../common/enumerations'
import { gamePageUrl } from '../../game/gamePageUrl'
import {
  groupSearchResultsBySystem,
  type SearchGame,
  type SearchResultRow,
  type SearchSortKey,
  sortSearchResults,
} from '../../game/SearchResultHelpers'
import { EmptyState } from '../../kit/EmptyState'
import { LoadFailure } from '../../kit/LoadFailure'
import { PixelPicture } from '../../kit/PixelPicture'
import { Spinner } from '../../kit/Spinner'
import { useLoaded } from '../../state/loader/useLoaded'
import { useScreenState } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { searchLoader } from './librarySearch'
import { SearchResultsGrid } from './SearchResultsGrid'
import { SearchResultsHeader, type SearchViewMode } from './SearchResultsHeader'
import { SearchResultsList } from './SearchResultsList'
import { SearchSystemRail } from './SearchSystemRail'

/**
 * Used for a system that the store does not know or that has no sort order there.
 */
const SORT_ORDER_UNKNOWN = 999

/**
 * Shared by the header's sort button and the list's title heading, which both replace the whole
 * object.
 */
export interface SearchSort {
  key: SearchSortKey
  /** Ignored unless the results are sorted by title. */
  isDescending: boolean
}

/** The games that match what the player typed into the title bar. */
export function LibrarySearchPage() {
  const [query] = useSearchParams()
  // The tag wins over the title. As ?? passes over null only, an empty tag in the address still
  // hides a title beside it.
  const text = query.get('tag') ?? query.get('title') ?? ''
  // Trimming makes " quick " and "quick" the same search, both for the loader and for the key
  // below.
  const title = text.trim()
  // A blank title becomes null, for which nothing is asked of the service; the page then shows no
  // results.
  const { value, isLoading, error, retry } = useLoaded(searchLoader, title || null)
  const [viewMode, setViewMode] = useScreenState<SearchViewMode>('viewMode', 'grid')
  const [sort, setSort] = useScreenState<SearchSort>('sort', { key: 'match', isDescending: false })

  // Spinner and failure appear only while there is no value, so results already at hand stay
  // visible during a reload or after a failed one.
  if (!value && isLoading) return <Spinner isLate className="h-full" />
  if (!value && error !== undefined)
    return (
      <>
        <h1 className="sr-only">Search</h1>
        <LoadFailure className="h-full" title={`The search for “${title}” failed.`} text={error} onRetry={retry} />
      </>
    )
  return (
    <SearchResults
      key={title}
      text={text}
      results={value ?? NO_RESULTS}
      viewMode={viewMode}
      sort={sort}
      onViewMode={setViewMode}
      onSort={setSort}
    />
  )
}

/**
 * Kept outside the component so that the fallback is the same array on every render; a fresh one
 * would make the memos below compute again each time.
 */
const NO_RESULTS: SearchResultRow[] = []
const NO_SYSTEMS: ReadonlySet<SystemCodeType> = new Set()

interface SearchResultsProps {
  text: string
  results: SearchResultRow[]
  viewMode: SearchViewMode
  sort: SearchSort
  onViewMode: (viewMode: SearchViewMode) => void
  onSort: (sort: SearchSort) => void
}

/** The results of one search. System, page and opened groups begin anew with the next. */
function SearchResults({ text, results, viewMode, sort, onViewMode, onSort }: SearchResultsProps) {
  const [activeSystemCode, setActiveSystemCode] = useScreenState<SystemCodeType | null>('systemCode', null)
  const [expandedSystemCodes, setExpandedSystemCodes] = useScreenState<ReadonlySet<SystemCodeType>>(
    'expandedSystemCodes',
    NO_SYSTEMS,
  )
  const [page, setPage] = useScreenState('page', 1)
  const { ref: scrollerRef } = useScrollerPlace()
  const gameOpen = useGameOpen()
  const { titleOf, sortOrderOf } = useSystemFacts()

  // Without a chosen system this passes on the very same array, not a copy.
  const filtered = useMemo(
    () => (activeSystemCode ? results.filter(({ game }) => game.systemCode === activeSystemCode) : results),
    [results, activeSystemCode],
  )
  // Ranks come from the full results, not the filtered ones: the first game of the service's
  // answer has 0, the next 1, and so on. That lets the best-match order be found again after
  // filtering.
  const sorted = useMemo(() => {
    const matchOrder = new Map(results.map(({ game }, at) => [game.id, at]))
    return sortSearchResults(filtered, sort.key, sort.isDescending, matchOrder)
  }, [results, filtered, sort])
  // Built from all results, so the rail goes on offering the other systems after one was chosen,
  // while the groups below follow the filter and the sort.
  const systems = useMemo(
    () => groupSearchResultsBySystem(results, titleOf, sortOrderOf),
    [results, titleOf, sortOrderOf],
  )
  const groups = useMemo(() => groupSearchResultsBySystem(sorted, titleOf, sortOrderOf), [sorted, titleOf, sortOrderOf])

  // A filter changes which rows a page holds, so the list starts again at page 1. Going from 39
  // results to 33, page 2 would otherwise open in the middle of the new list.
  const systemSelect = (systemCode: SystemCodeType | null) => {
    setActiveSystemCode(systemCode)
    setPage(1)
  }
  const sortChange = (sort: SearchSort) => {
    onSort(sort)
    setPage(1)
  }
  // Builds a new set and leaves the old one untouched, since React needs a new reference to notice
  // a change. Taking the code out first makes repeated calls harmless.
  const expandedSet = (systemCode: SystemCodeType, isExpanded: boolean) => {
    const others = [...expandedSystemCodes].filter((code) => code !== systemCode)
    setExpandedSystemCodes(new Set(isExpanded ? [...others, systemCode] : others))
  }

  return (
    <div ref={scrollerRef} className="h-full overflow-y-auto px-6 pt-6 pb-12 [scrollbar-gutter:stable]">
      <SearchResultsHeader
        text={text}
        count={filtered.length}
        viewMode={viewMode}
        sort={sort}
        onViewMode={onViewMode}
        onSort={sortChange}
      />
      {results.length > 0 && (
        <SearchSystemRail
          systems={systems}
          count={results.length}
          activeSystemCode={activeSystemCode}
          onSystem={systemSelect}
        />
      )}
      {sorted.length === 0 ? (
        <EmptyState
          className="mt-12"
          picture={<PixelPicture name="lens" />}
          title="No games found"
          text="Try a different search term"
        />
      ) : viewMode === 'grid' ? (
        <SearchResultsGrid
          groups={groups}
          expandedSystemCodes={expandedSystemCodes}
          onExpanded={expandedSet}
          onGameOpen={gameOpen}
        />
      ) : (
        <SearchResultsList
          rows={sorted}
          page={page}
          sort={sort}
          onPage={setPage}
          onSort={sortChange}
          onGameOpen={gameOpen}
        />
      )}
    </div>
  )
}

/**
 * Lookups for title and sort order. They get a new identity when the systems change, which makes
 * the memos that group the results run again with the new titles.
 */
function useSystemFacts() {
  const getSystemByCode = useSystemsStore((state) => state.getSystemByCode)
  const systems = useSystemsStore((state) => state.systems)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the store's function answers from its systems.
  return useMemo(
    () => ({
      // An empty title also gives way to the code, whereas a sort order of 0 below is kept as a
      // real value.
      titleOf: (code: SystemCodeType) => getSystemByCode(code)?.title || code,
      sortOrderOf: (code: SystemCodeType) => getSystemByCode(code)?.sortOrder ?? SORT_ORDER_UNKNOWN,
    }),
    [getSystemByCode, systems],
  )
}

function useGameOpen() {
  const { navigate } = useHistoryNavigate()
  return useCallback(
    (game: SearchGame) => {
      // A game without a page address is ignored.
      const url = gamePageUrl(game)
      if (url) navigate(url)
    },
    [navigate],
  )
}
