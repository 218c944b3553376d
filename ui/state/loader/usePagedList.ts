import { useEffect, useMemo, useSyncExternalStore } from 'react'
import type { Id } from '../../../common/records'
import { useAppApiStatus } from '../connection/AppApiStatusProvider'
import { type ListLoaded, type PagedListState, type PageLoad, pagedListCreate } from './pagedList'

interface PagedListOptions<Item, Info> {
  /** Stands in the log before the failures. */
  name: string
  /** What `pageLoad` asks for. Another key is another list. */
  key: string
  pageLoad: PageLoad<Item, Info>
  /** Read when the list with this key is shown for the first time. */
  restored?: ListLoaded<Item, Info>
}

export interface PagedListShown<Item, Info = undefined> extends PagedListState<Item, Info> {
  loadMore: () => void
  retry: () => void
}

/** Shows a paged list, and asks again for a page that has failed as soon as the service is back. */
export function usePagedList<Item extends { id: Id }, Info = undefined>({
  name,
  key,
  pageLoad,
  restored,
}: PagedListOptions<Item, Info>): PagedListShown<Item, Info> {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for all that the list is made of.
  const list = useMemo(() => pagedListCreate<Item, Info>(name, pageLoad, restored), [key])
  const state = useSyncExternalStore(list.subscribe, list.stateGet)
  const { apiIsOnline } = useAppApiStatus()
  useEffect(() => list.start(), [list])
  useEffect(() => {
    if (apiIsOnline) list.retry()
  }, [list, apiIsOnline])
  return { ...state, loadMore: list.loadMore, retry: list.retry }
}
