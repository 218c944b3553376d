import type { Id } from '../../../common/records'
import { accountGuard } from '../account/accountStores'
import { ipcErrorMessage } from './channelErrors'

export interface ListPage<Item, Info = undefined> {
  items: Item[]
  /** Whether more pages follow once the list holds `count` items. A page without items is always the last. */
  hasMore: (count: number) => boolean
  /** What else the answer tells, such as a total. */
  info?: Info
}

/** As much of a list as is loaded. */
export interface ListLoaded<Item, Info = undefined> {
  items: Item[]
  nextPage: number
  hasMore: boolean
  info?: Info
}

export interface PagedListState<Item, Info = undefined> extends ListLoaded<Item, Info> {
  /** The first page is under way, or will be as soon as a screen shows the list. */
  isLoading: boolean
  isLoadingMore: boolean
  /** Why the latest page failed, for the player to read. Nothing more is asked for until `retry`. */
  error?: string
}

/** Returns one page, or rejects with what the player is told. */
export type PageLoad<Item, Info> = (page: number) => Promise<ListPage<Item, Info>>

export type PagedList<Item extends { id: Id }, Info = undefined> = ReturnType<typeof pagedListCreate<Item, Info>>

/**
 * A list that grows page by page as the player scrolls. What comes twice stands where it came first. Another search is
 * another list: a late answer then reaches a list that nobody shows. `restored` goes on where a list was left.
 */
export function pagedListCreate<Item extends { id: Id }, Info = undefined>(
  name: string,
  pageLoad: PageLoad<Item, Info>,
  restored?: ListLoaded<Item, Info>,
) {
  const listeners = new Set<() => void>()
  const start: ListLoaded<Item, Info> = restored ?? { items: [], nextPage: 1, hasMore: true }
  let state: PagedListState<Item, Info> = { ...start, isLoading: start.nextPage === 1, isLoadingMore: false }
  /** Identifies the request under way, if there is one. */
  let request: symbol | null = null
  let isRefreshDue = false
  const stateSet = (changes: Partial<PagedListState<Item, Info>>) => {
    state = { ...state, ...changes }
    for (const listener of [...listeners]) listener()
  }

  async function nextLoad() {
    if (!state.hasMore) return
    const isCurrentAccount = accountGuard()
    const { nextPage, items } = state
    const ownRequest = Symbol()
    request = ownRequest
    stateSet({ isLoading: nextPage === 1, isLoadingMore: nextPage > 1, error: undefined })
    let changes: Partial<PagedListState<Item, Info>>
    try {
      const page = await pageLoad(nextPage)
      const merged = itemsMerge([...items, ...page.items])
      const hasMore = page.items.length > 0 && page.hasMore(merged.length)
      changes = { items: merged, hasMore, nextPage: nextPage + 1, info: page.info }
    } catch (error) {
      console.error(`[${name}] Page ${nextPage} could not be loaded:`, error)
      changes = { error: ipcErrorMessage(error) }
    }
    if (request !== ownRequest) return
    request = null
    if (!isCurrentAccount()) return
    stateSet({ ...changes, isLoading: false, isLoadingMore: false })
    if (isRefreshDue) void refresh()
  }

  /** Loads again all pages that are there. They stay until then, and also when it fails. */
  async function refresh(): Promise<void> {
    // The list is about to grow: older and newer pages would not fit together.
    isRefreshDue = request !== null
    if (isRefreshDue) return
    const { nextPage } = state
    const isCurrentAccount = accountGuard()
    try {
      const pages = await Promise.all(Array.from({ length: nextPage - 1 }, (_, at) => pageLoad(at + 1)))
      const last = pages.at(-1)
      if (!last || !isCurrentAccount()) return
      if (request || state.nextPage !== nextPage) return refresh()
      const items = itemsMerge(pages.flatMap((page) => page.items))
      stateSet({ items, hasMore: last.items.length > 0 && last.hasMore(items.length), info: last.info })
    } catch (error) {
      console.error(`[${name}] The list could not be brought up to date:`, error)
    }
  }

  return {
    stateGet: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    /** Loads the first page, unless there is one. */
    start: () => {
      if (!request && state.nextPage === 1 && state.error === undefined) void nextLoad()
    },
    /** Does nothing while a page is under way, after a failure, and at the end of the list. */
    loadMore: () => {
      if (!request && state.nextPage > 1 && state.error === undefined) void nextLoad()
    },
    refresh: () => void refresh(),
    /** Asks again for the page that has failed or is overdue. */
    retry: () => void nextLoad(),
  }
}

/** Of items with the same id the last one counts, at the place of the first. */
const itemsMerge = <Item extends { id: Id }>(items: Item[]): Item[] => [
  ...new Map(items.map((item) => [item.id, item])).values(),
]
