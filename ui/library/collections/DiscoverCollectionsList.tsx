/*
 * Lists the curated collections or franchises of one tab, page by page, narrowed by a search and a
 * starting letter. Search and letter together form a key, and a new key means a new list, a new
 * grid and a fresh set of failed pictures. On leaving, the loaded items, the next page and the
 * scroll offset go into the store; on opening they are taken up again if the filters still match.
 * On the collections tab the player's own collections can stand above as a shelf.
 */
import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { CollectionType } from '../../../common/enumerations'
import type { Collection, Id } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { EmptyState } from '../../kit/EmptyState'
import { useSettledText } from '../../kit/fields/useSettledText'
import { PixelPicture } from '../../kit/PixelPicture'
import { accountGuard } from '../../state/account/accountStores'
import { type DiscoverTab, useDiscoverCollectionsStore } from '../../state/collections/DiscoverCollectionsStore'
import type { ListPage } from '../../state/loader/pagedList'
import { usePagedList } from '../../state/loader/usePagedList'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { CollectionTile } from '../cards/CollectionTile'
import { OwnCollectionsShelf, useOwnCollections } from './OwnCollectionsShelf'
import { PagedCoverGrid } from './PagedCoverGrid'

/**
 * Also the measure of whether more follows: a page with fewer items than this is taken as the
 * last.
 */
const PAGE_SIZE = 48
const PLACEHOLDER_TILES = 24
const TILE_WIDTH = 150
/**
 * Height over width, so a tile 150 wide is 200 high. The grid gets the same ratio as its growth.
 */
const TILE_RATIO = 4 / 3

/** The tiles of one tab. The list is kept when the player leaves it, and stands there again when he comes back. */
export function DiscoverCollectionsList({ tab }: { tab: DiscoverTab }) {
  const startingLetter = useDiscoverCollectionsStore((state) => state.startingLetter)
  // The settled text follows the search field with a delay, so typing a word does not send a
  // request for each letter.
  const [search] = useSettledText(useDiscoverCollectionsStore((state) => state.desktopSearches[tab]))
  const name = search.trim()
  // Built from the trimmed name, so ' mar ' and 'mar' are one list. JSON keeps the two parts
  // apart, as in ["mar","B"].
  const key = JSON.stringify([name, startingLetter])

  // The initializer runs once per mount, so the store is compared with the filters as they stand
  // on opening and later saves do not disturb the result. A tab that had not loaded, or was left
  // with other filters, starts empty.
  const [opening] = useState(() => {
    const saved = useDiscoverCollectionsStore.getState().desktopStates[tab]
    const isSame = saved.hasLoaded && saved.startingLetter === startingLetter && saved.search === search
    return { key, saved: isSame ? saved : undefined }
  })
  /** The saved list is restored only when the page opens: for another search and back, the service is asked anew. */
  const isOpening = useRef(true)
  // This goes one way: after typing 'mar' and clearing it again the key is the opening one, yet
  // the saved list stays out of use.
  if (key !== opening.key) isOpening.current = false
  const saved = isOpening.current ? opening.saved : undefined

  const list = usePagedList<Collection>({
    name: 'DiscoverCollections',
    key,
    pageLoad: (page) => collectionsLoad(tab, page, name, startingLetter),
    restored: saved && { items: saved.collections, nextPage: saved.nextPage, hasMore: saved.hasMore },
  })

  // A ref, so that scrolling does not render the list again. It starts at the saved offset, which
  // keeps the place even if the player leaves without scrolling.
  const scrollTop = useRef(saved?.scrollOffset ?? 0)
  // As an effect event it sees the latest list and filters when the cleanup runs, without making
  // them dependencies, which would save and restart on each change. The tab comes as an argument
  // so that the one being left is saved.
  const stateSave = useEffectEvent((tabLeft: typeof tab) => {
    const { items: collections, nextPage, hasMore } = list
    const scrollOffset = scrollTop.current
    useDiscoverCollectionsStore
      .getState()
      .desktopStateSave(tabLeft, { startingLetter, search, collections, nextPage, hasMore, scrollOffset })
  })
  useEffect(() => {
    // The guard is taken when the list appears and asked when it goes, so a list loaded for one
    // account is not saved under another.
    const isCurrentAccount = accountGuard()
    return () => {
      if (isCurrentAccount()) stateSave(tab)
    }
  }, [tab])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another list gives every picture another chance.
  const picturesFailed = useMemo(() => new Set<Id>(), [key])
  const { navigate } = useHistoryNavigate()
  // Kept the same between renders, as the grid asks. Adding to the set of failed pictures renders
  // nothing by itself; the set is consulted when a tile is drawn again, which then goes without
  // its picture.
  const renderItem = useCallback(
    (collection: Collection) => (
      <CollectionTile
        collection={collection}
        imageUrl={picturesFailed.has(collection.id) ? null : collection.urlFrontCover}
        onImageError={() => picturesFailed.add(collection.id)}
        onClick={() => navigate(collectionPageUrl(collection))}
      />
    ),
    [picturesFailed, navigate],
  )

  const ownCollections = useOwnCollections(search, startingLetter)
  // A failed load gives the shelf a reason to stand even without collections, since its retry
  // button is found there.
  const hasShelf = tab === 'collections' && (ownCollections.collections.length > 0 || ownCollections.retry)
  return (
    <PagedCoverGrid
      key={key}
      header={hasShelf && <OwnCollectionsShelf {...ownCollections} />}
      list={list}
      renderItem={renderItem}
      cellWidth={TILE_WIDTH}
      cellHeight={TILE_WIDTH * TILE_RATIO}
      growth={TILE_RATIO}
      aspectRatio="aspect-3/4"
      placeholders={PLACEHOLDER_TILES}
      failureTitle="Could not load collections."
      empty={
        <EmptyState
          picture={<PixelPicture name="lens" />}
          title={`No ${tab} found`}
          text="Try changing the search or source filter."
        />
      }
      initialScrollTop={saved?.scrollOffset}
      onScroll={(top) => {
        // Only noted here; the store receives it when the list is left.
        scrollTop.current = top
      }}
    />
  )
}

/**
 * The id is encoded because it may hold spaces or signs with a meaning in addresses: 'Rainy days'
 * becomes `Rainy%20days`.
 */
const collectionPageUrl = ({ id, scope }: Pick<Collection, 'id' | 'scope'>) =>
  `/library/collections?id=${encodeURIComponent(id)}&tab=grid&scope=${scope === 'user' ? 'user' : 'discover'}`

async function collectionsLoad(
  tab: DiscoverTab,
  page: number,
  name: string,
  startingLetter: string,
): Promise<ListPage<Collection>> {
  // An empty name or letter is left out of the query altogether, as spreading an empty string adds
  // no field.
  const answer = await ipc.apiVantor.collectionsGet({
    type: tab === 'franchises' ? CollectionType.FRANCHISE : CollectionType.COLLECTION,
    limit: PAGE_SIZE,
    random: false,
    page,
    ...(name && { name }),
    ...(startingLetter && { startingLetter }),
  })
  const items = apiListOrThrow(answer, 'Could not load collections.')
  // With 48 items another page is expected, with 3 the list ends. A total of exactly 96 costs one
  // more request, which comes back empty.
  return { items, hasMore: () => items.length === PAGE_SIZE }
}
