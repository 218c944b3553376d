/*
 * Shows the collection that the address names by `collectionId` and `scope`, as a grid of covers
 * or as a timeline. The page starts the load and reads the result from `useCollectionPageStore`;
 * until it is there, or when there is none, a spinner or a message stands in its place. The active
 * view lives in that store, while the screen memory keeps the view and the timeline entry for a
 * return. Input goes first to the view on display, then to `handleSubPageInput`.
 */
import { useCallback, useEffect, useMemo } from 'react'
import { useSearchParams } from 'react-router'
import type { Id } from '../../../common/records'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureMessage } from '../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPictureCardCollectionGame } from '../../bigPictureKit/cards'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { TabSwitch } from '../../bigPictureKit/TabSwitch'
import { isGridMove } from '../../bigPictureKit/useGridNavigation'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useListSelection } from '../../bigPictureKit/useListSelection'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import type { InputAction } from '../../input/InputBus'
import { Spinner } from '../../kit/Spinner'
import { bigPictureGameHref } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { type CollectionTab, useCollectionPageStore } from '../../state/collections/CollectionPageStore'
import type { CollectionEntry, CollectionView } from '../../state/collections/CollectionView'
import { useCollectionPageLoad } from '../../state/collections/useCollectionPageLoad'
import { useScreenMemory } from '../../state/navigation/screenPlaces'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { BigPictureCollectionTimeline } from './BigPictureCollectionTimeline'
import { collectionHeading, collectionSubtitle } from './collectionTexts'

/**
 * The order counts: `TabSwitch` works with indexes into this list. `key` is only the text inside
 * the `kbd`; the switching itself hangs on `pagePrev` and `pageNext`.
 */
const tabs: { id: CollectionTab; label: string; key: string }[] = [
  { id: 'grid', label: 'Grid', key: '[' },
  { id: 'timeline', label: 'Timeline', key: ']' },
]
/** Under these names the page keeps the chosen view, and the entry in the timeline, for the player's return. */
const TAB_LEFT = 'tab'
/**
 * Holds an index into the entries sorted by year, not the id of a game.
 */
const ENTRY_LEFT = 'timeline'
const TIMELINE_PAGE = 5

/** One collection, curated or the player's own: its games in the order of their years, or as covers. */
export function BigPictureCollectionPage() {
  const [query] = useSearchParams()
  const id = query.get('collectionId')
  const memory = useScreenMemory()
  // Read once per memory object, so what `tabShow` writes there later does not change the `tab`
  // given to the loader.
  const tab = useMemo(() => memory.get<CollectionTab>(TAB_LEFT) ?? null, [memory])
  // Anything but `user`, a missing scope included, counts as `discover`.
  const scope = query.get('scope') === 'user' ? 'user' : 'discover'
  const { isLoading, retry } = useCollectionPageLoad({ id, scope, tab })
  const collection = useCollectionPageStore((state) => state.collection)
  // While a load runs, a collection still in the store is not shown. The `key` mounts the games
  // anew for another collection, so its selections do not carry over.
  return collection && !isLoading ? (
    <CollectionGames key={collection.id} collection={collection} />
  ) : (
    <CollectionMissing isLoading={isLoading} hasId={id !== null} retry={retry} />
  )
}

interface CollectionMissingProps {
  isLoading: boolean
  /**
   * Tells a load without a result from an address that names no collection at all.
   */
  hasId: boolean
  retry: () => void
}

function CollectionMissing({ isLoading, hasId, retry }: CollectionMissingProps) {
  const { handleSubPageInput } = useBigPictureSubPage()
  useScreenInput((action) => {
    // Confirm means "retry" only after a load has ended without a collection. While loading, or
    // without an id to load, it goes on like any other action.
    if (action !== 'confirm' || isLoading || !hasId) return handleSubPageInput(action)
    retry()
    return true
  })
  if (isLoading) return <Spinner isLate size={48} className="flex-1" />
  return (
    <>
      <BigPictureMessage
        isFailure={hasId}
        title={hasId ? 'Collection not found' : 'Select a collection from the dashboard'}
      />
      <ControllerHintBar hideSortFilter />
    </>
  )
}

/**
 * Games without a positive year get the largest safe integer and so come last.
 */
const yearOf = ({ game }: CollectionEntry) => (game?.year && game.year > 0 ? game.year : Number.MAX_SAFE_INTEGER)

/**
 * 1986 against 1994 gives -8, so 1986 comes first. Equal years give 0, and the title decides, as
 * it does between two undated games.
 */
const byRelease = (a: CollectionEntry, b: CollectionEntry) =>
  yearOf(a) - yearOf(b) || (a.game?.title ?? '').localeCompare(b.game?.title ?? '')

function CollectionGames({ collection }: { collection: CollectionView }) {
  const memory = useScreenMemory()
  const activeTab = useCollectionPageStore((state) => state.activeTab)
  const isGrid = activeTab === 'grid'
  // Both views count and index the filtered list, so a card always has a game to show.
  const entries = useMemo(() => collection.collectionGames.filter(({ game }) => game), [collection])
  // `toSorted` makes a copy, so the grid keeps the collection's own order. The same index can
  // therefore mean different games in the two views.
  const entriesByYear = useMemo(() => entries.toSorted(byRelease), [entries])
  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()
  const open = useCallback((gameId: Id, code: string) => navigate(bigPictureGameHref({ id: gameId, code })), [navigate])
  const entryOpen = (entry: CollectionEntry | undefined) => {
    if (entry) open(entry.gameId, entry.game?.systemCode ?? '')
  }

  const grid = useGridPage({ count: entries.length, onOpen: (index) => entryOpen(entries[index]) })
  const timeline = useListSelection({
    count: entries.length,
    initialIndex: () => memory.get<number>(ENTRY_LEFT) ?? 0,
    page: TIMELINE_PAGE,
  })
  // Runs on every change of the selection, so the stored entry is current whenever the player
  // leaves.
  useEffect(() => memory.set(ENTRY_LEFT, timeline.selectedIndex), [memory, timeline.selectedIndex])
  const timelineAction = (action: InputAction): boolean => {
    // Moves that the list does not take still count as handled if `isGridMove` knows them, which
    // keeps them from `handleSubPageInput`.
    if (action !== 'confirm') return timeline.actionHandle(action) || isGridMove(action)
    entryOpen(entriesByYear[timeline.selectedIndex])
    return true
  }
  // The store switches the view now, the memory brings it back on return. Both selections go to 0
  // because an index from one order would point to another game in the other.
  const tabShow = (tab: CollectionTab) => {
    useCollectionPageStore.getState().setCollectionPageTab(tab)
    memory.set(TAB_LEFT, tab)
    grid.select(0)
    timeline.select(0)
  }
  useScreenInput((action) => {
    // With two views, both directions lead to the other one. This comes before the lists, so
    // neither of them receives the two page actions.
    if (action === 'pagePrev' || action === 'pageNext') {
      tabShow(isGrid ? 'timeline' : 'grid')
      return true
    }
    return (isGrid ? grid.actionHandle : timelineAction)(action) || handleSubPageInput(action)
  })

  // Keeps its identity while the selection moves; only new entries or a new `open` replace it.
  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => (
      <BigPictureCardCollectionGame
        collectionGame={entries[index]!}
        isHighlighted={isHighlighted}
        width={width}
        onGameClick={open}
      />
    ),
    [entries, open],
  )
  return (
    <>
      <BigPicturePageHeader
        title={collectionHeading(collection)}
        titleAccent={collection.name}
        subtitle={collectionSubtitle(collection)}
        trailing={
          <TabSwitch
            label="View"
            tabs={tabs.map(({ id, label, key }) => ({
              id,
              label: (
                <>
                  <kbd>{key}</kbd> {label}
                </>
              ),
            }))}
            selectedIndex={tabs.findIndex(({ id }) => id === activeTab)}
            onSelect={(index) => tabShow(tabs[index]!.id)}
          />
        }
      />
      {entries.length === 0 ? (
        <BigPictureMessage title="No games in this collection" />
      ) : isGrid ? (
        <BigPictureCardGrid {...grid.gridProps} isFocused renderCard={renderCard} />
      ) : (
        <BigPictureCollectionTimeline
          listRef={timeline.listRef}
          entries={entriesByYear}
          selectedIndex={timeline.selectedIndex}
          onGameClick={open}
        />
      )}
      <ControllerHintBar collectionMode />
    </>
  )
}
