/*
 * Shows the curated collections or the franchises as a paged grid with a search dialog. The tab
 * comes from the address, the search and the starting letter from the store, and the three
 * together form the key of DiscoverList, so a change to one of them mounts a new list. On unmount
 * the list writes its items, selection and scroll position to the store, and a later mount with
 * the same search and letter starts from them. Opening a card or a search match goes through the
 * same open function.
 */
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNavigate, useSearchParams } from 'react-router'
import { countText, nounOf } from '../../../common/countText'
import { CollectionType } from '../../../common/enumerations'
import type { Collection } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { BigPictureCardGrid, type GridCardSize } from '../../bigPictureKit/BigPictureCardGrid'
import { BigPictureListBody } from '../../bigPictureKit/BigPictureListBody'
import { ControllerHintBar } from '../../bigPictureKit/ControllerHintBar'
import { BigPictureCollectionCard } from '../../bigPictureKit/cards'
import { BigPicturePageHeader } from '../../bigPictureKit/headings'
import { SearchDialog, type SearchDialogTexts, type SearchMatch } from '../../bigPictureKit/SearchDialog'
import { TabSwitch } from '../../bigPictureKit/TabSwitch'
import { useGridPage } from '../../bigPictureKit/useGridPage'
import { useScreenInput } from '../../bigPictureKit/useScreenInput'
import { accountGuard } from '../../state/account/accountStores'
import { BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE } from '../../state/bigPicture/BigPictureRoutes'
import { useBigPictureSubPage } from '../../state/bigPicture/useBigPictureSubPage'
import { type DiscoverTab, useDiscoverCollectionsStore } from '../../state/collections/DiscoverCollectionsStore'
import { keyedLoaderCreate } from '../../state/loader/keyedLoader'
import type { ListPage } from '../../state/loader/pagedList'
import { usePagedList } from '../../state/loader/usePagedList'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'

/**
 * The size of a page and also the test for a further one, in collectionsLoad.
 */
const DISCOVER_COLLECTIONS_PAGE_SIZE = 48
const COLLECTION_SUGGESTION_LIMIT = 10

/**
 * What differs between the tabs: the type sent to the service, the singular for the dialog's
 * texts, and the coloured part of the title.
 */
const tabs: Record<DiscoverTab, { type: CollectionType; kind: string; accent: string }> = {
  collections: { type: CollectionType.COLLECTION, kind: 'collection', accent: 'Collections' },
  franchises: { type: CollectionType.FRANCHISE, kind: 'franchise', accent: 'Franchises' },
}
/**
 * Gives the order of the tab switch: collections at 0, franchises at 1.
 */
const tabNames = Object.keys(tabs) as DiscoverTab[]

const LIST_START = { selectedIndex: 0, scrollOffset: 0 }

/** All curated collections, or all franchises. */
export function BigPictureDiscoverCollectionsPage() {
  // A missing or unknown tab in the address counts as collections.
  const tab: DiscoverTab = useSearchParams()[0].get('tab') === 'franchises' ? 'franchises' : 'collections'
  // Each tab has a search of its own, while the starting letter is shared by both.
  const search = useDiscoverCollectionsStore((state) => state.bigPictureSearches[tab])
  const startingLetter = useDiscoverCollectionsStore((state) => state.startingLetter)
  // Another search or letter is another list, which begins at its first card.
  return (
    <DiscoverList
      key={JSON.stringify([tab, search, startingLetter])}
      tab={tab}
      search={search}
      startingLetter={startingLetter}
    />
  )
}

interface DiscoverListProps {
  tab: DiscoverTab
  search: string
  startingLetter: string
}

function DiscoverList({ tab, search, startingLetter }: DiscoverListProps) {
  const { accent } = tabs[tab]
  // Read once at mount and without a subscription, since the saved state is a starting point and
  // must not change the list later. It counts only if that list had loaded and was made with the
  // same letter and search; otherwise its items would belong to another query.
  const [saved] = useState(() => {
    const state = useDiscoverCollectionsStore.getState().bigPictureStates[tab]
    return state.hasLoaded && state.startingLetter === startingLetter && state.search === search ? state : undefined
  })
  const list = usePagedList<Collection>({
    name: 'BigPictureDiscoverCollections',
    key: tab,
    pageLoad: (page) => collectionsLoad(tab, page, search, startingLetter),
    restored: saved && { items: saved.collections, nextPage: saved.nextPage, hasMore: saved.hasMore },
  })
  const { items: collections } = list
  const [isSearching, setIsSearching] = useState(false)
  const { navigate } = useHistoryNavigate()
  const routerNavigate = useNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()

  // A user's own collection keeps its scope, and every other scope is sent as discover.
  // URLSearchParams escapes an id that holds special characters.
  const open = useCallback(
    ({ id, scope }: Pick<Collection, 'id' | 'scope'>) =>
      navigate(
        `/bigPicture/collections?${new URLSearchParams({ collectionId: id, scope: scope === 'user' ? 'user' : 'discover' })}`,
      ),
    [navigate],
  )
  const { gridProps, selectedIndex, actionHandle } = useGridPage({
    restored: saved ?? LIST_START,
    count: collections.length,
    onOpen: (index) => open(collections[index]!),
    list,
  })
  // A ref, not state, because the position changes while scrolling and nothing on screen depends
  // on it. It starts at the saved offset, so a visit without any scrolling saves the old position
  // again.
  const scrollOffset = useRef((saved ?? LIST_START).scrollOffset)
  // An effect event sees the values of the latest render. The effect below has no dependencies, so
  // a plain function would save the list and selection as they were at mount.
  const stateSave = useEffectEvent(() => {
    const { nextPage, hasMore } = list
    // A list whose first page was never loaded is not kept, so the next visit asks for it again.
    if (nextPage === 1) return
    useDiscoverCollectionsStore.getState().bigPictureStateSave(tab, {
      startingLetter,
      search,
      collections,
      nextPage,
      hasMore,
      selectedIndex,
      scrollOffset: scrollOffset.current,
    })
  })
  // The cleanup also runs when the tab, search or letter changes, because the key then unmounts
  // this list. The account check is created at mount and asked at unmount, and nothing is saved
  // when it says no.
  useEffect(() => {
    const isCurrentAccount = accountGuard()
    return () => {
      if (isCurrentAccount()) stateSave()
    }
  }, [])
  // Changes the address, from which the page reads the tab. Replacing the history entry means that
  // going back leaves the page instead of stepping through the tabs.
  const tabShow = (shown: DiscoverTab) =>
    routerNavigate(
      shown === 'franchises'
        ? `${BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE}?tab=franchises`
        : BIG_PICTURE_DISCOVER_COLLECTIONS_ROUTE,
      { replace: true },
    )
  // True means that the action is used up. With two tabs, previous and next both lead to the other
  // one. The grid is asked before the sub page, which gets what the grid did not take.
  useScreenInput((action) => {
    if (action === 'filterOpen') setIsSearching(true)
    else if (action === 'pagePrev' || action === 'pageNext')
      tabShow(tab === 'franchises' ? 'collections' : 'franchises')
    else return actionHandle(action) || handleSubPageInput(action)
    return true
  })

  const renderCard = useCallback(
    (index: number, isHighlighted: boolean, { width }: GridCardSize) => (
      <BigPictureCollectionCard
        collection={collections[index]!}
        isHighlighted={isHighlighted}
        width={width}
        onClick={() => open(collections[index]!)}
      />
    ),
    [collections, open],
  )
  // The header shows no count until the first page has loaded, so a list still on its way isn't
  // announced as 0. The label drops the last letter of the tab name, which makes "franchises" into
  // "franchise", and nounOf then gets the singular.
  return (
    <>
      <BigPicturePageHeader
        title="Discover"
        titleAccent={accent}
        subtitle={search && `Searching “${search}”`}
        stats={
          list.nextPage > 1 ? [{ value: collections.length, label: nounOf(collections.length, tab.slice(0, -1)) }] : []
        }
        trailing={
          <TabSwitch
            label="Kind"
            tabs={tabNames.map((name) => ({ id: name, label: name }))}
            selectedIndex={tabNames.indexOf(tab)}
            onSelect={(index) => tabShow(tabNames[index]!)}
          />
        }
      />
      <BigPictureListBody
        count={collections.length}
        isLoading={list.isLoading}
        error={list.error}
        emptyTitle={`No ${tab} found`}
        emptyText={
          search ? 'Press F to search again, or submit an empty search to clear.' : 'Press F to search by name.'
        }
      >
        <BigPictureCardGrid
          {...gridProps}
          onVisibleRange={(_first, _last, scrollTop) => {
            // Kept for stateSave, which stores it on unmount.
            scrollOffset.current = scrollTop
          }}
          isFocused={!isSearching}
          renderCard={renderCard}
          isLoadingMore={list.isLoadingMore}
        />
      </BigPictureListBody>
      {isSearching && (
        <CollectionSearchDialog
          tab={tab}
          search={search}
          onSelect={open}
          onClose={() => setIsSearching(false)}
          onSubmit={(text) => {
            // Needed when the submitted text equals the current search: the key then stays the
            // same, no new list is mounted, and this line is what closes the dialog.
            setIsSearching(false)
            useDiscoverCollectionsStore.getState().bigPictureSearchSet(tab, text)
          }}
        />
      )}
      <ControllerHintBar hideSortFilter showSearch l2R2Label="Collections/Franchises" />
    </>
  )
}

/**
 * Loads one page for usePagedList. The tab chooses the type, and an empty name or letter is left
 * out of the request instead of being sent as an empty filter.
 */
async function collectionsLoad(
  tab: DiscoverTab,
  page: number,
  name: string,
  startingLetter: string,
): Promise<ListPage<Collection>> {
  const answer = await ipc.apiVantor.collectionsGet({
    type: tabs[tab].type,
    limit: DISCOVER_COLLECTIONS_PAGE_SIZE,
    random: false,
    page,
    ...(name && { name }),
    ...(startingLetter && { startingLetter }),
  })
  const items = apiListOrThrow(answer, `Could not load ${tab}.`)
  // A full page suggests that more follows: 48 items ask for another page, 47 end the list. With
  // exactly 96 entries a third request is made, which comes back empty and ends it.
  return { items, hasMore: () => items.length === DISCOVER_COLLECTIONS_PAGE_SIZE }
}

/**
 * Carries the scope besides what the dialog needs, because open builds the address from id and
 * scope.
 */
type CollectionMatch = SearchMatch & Pick<Collection, 'scope'>

/**
 * Makes a search loader for one tab, keyed by the typed name. It asks for the first page alone,
 * with at most ten matches, and reshapes each collection into what the dialog shows.
 */
const matchesLoaderCreate = (tab: DiscoverTab) =>
  keyedLoaderCreate(`[CollectionSearchDialog] The ${tab} could not be searched`, async (name: string) => {
    const query = { type: tabs[tab].type, limit: COLLECTION_SUGGESTION_LIMIT, random: false, page: 1, name }
    return apiListOrThrow(await ipc.apiVantor.collectionsGet(query), 'Search failed.').map(
      ({ id, name, urlFrontCover, gameCount, scope }): CollectionMatch => ({
        id,
        title: name,
        scope,
        pictureUrl: urlFrontCover,
        facts: countText(gameCount, 'game'),
      }),
    )
  })
/**
 * One loader per tab, created once for the module, so the same name typed on both tabs doesn't mix
 * collections with franchises.
 */
const matchesLoaders = {
  collections: matchesLoaderCreate('collections'),
  franchises: matchesLoaderCreate('franchises'),
}

interface CollectionSearchDialogProps {
  tab: DiscoverTab
  search: string
  onSelect: (match: CollectionMatch) => void
  onSubmit: (text: string) => void
  onClose: () => void
}

/**
 * Adds the texts and the loader of the tab to the shared SearchDialog. The three callbacks pass
 * through untouched in the rest props.
 */
function CollectionSearchDialog({ tab, search, ...dialog }: CollectionSearchDialogProps) {
  const { kind } = tabs[tab]
  const texts: SearchDialogTexts = {
    heading: `Search ${tab}`,
    placeholder: `Type a ${kind} name`,
    hint: `Search ${tab} by name. Suggestions appear after two characters.`,
    noMatches: `No ${tab} found. Submit the search to view matching results.`,
    openLabel: `Open ${kind}`,
    matchName: 'Name match',
    tips: [
      { label: 'Search names', value: kind },
      { label: 'Use numbers', value: '123 · #' },
      { label: 'Filter this page', value: 'Search key' },
    ],
  }
  // An empty submit has to be allowed, since that is how the player clears a search.
  return <SearchDialog {...dialog} texts={texts} loader={matchesLoaders[tab]} initialText={search} canSubmitEmpty />
}
