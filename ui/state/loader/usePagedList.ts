import { useEffect, useMemo, useState, useSyncExternalStore } from 'react'
import type { Id } from '../../../common/records'
import type { ScreenMemory } from '../navigation/screenPlaces'
import { SERVICE_SILENT } from './channelErrors'
import { type ListLoaded, type PagedList, type PagedListState, type PageLoad, pagedListCreate } from './pagedList'
import { useAnswerWait } from './useAnswerWait'

interface PagedListOptions<Item, Info> {
  /** Stands in the log before the failures. */
  name: string
  /** What `pageLoad` asks for. Another key is another list. */
  key: string
  pageLoad: PageLoad<Item, Info>
  /** Read when the list with this key is shown for the first time. */
  restored?: ListLoaded<Item, Info>
  /** Keeps the list for a player who comes back to the screen. What has changed of it meanwhile follows at once. */
  memory?: ScreenMemory
}

export interface PagedListShown<Item, Info = undefined> extends PagedListState<Item, Info> {
  loadMore: () => void
  retry: () => void
  /** After a change: loads again what is there. */
  refresh: () => void
}

/**
 * Shows a paged list. What has failed or never came is asked for again when the service is back, as `useLoaded` does it.
 */
export function usePagedList<Item extends { id: Id }, Info = undefined>({
  name,
  key,
  pageLoad,
  restored,
  memory,
}: PagedListOptions<Item, Info>): PagedListShown<Item, Info> {
  const nameInMemory = `${name} ${key}`
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key stands for all that the list is made of.
  const list = useMemo(() => {
    const left = memory?.get<PagedList<Item, Info>>(nameInMemory)
    return left?.stateGet().items.length ? left : pagedListCreate<Item, Info>(name, pageLoad, restored)
  }, [key])
  const state = useSyncExternalStore(list.subscribe, list.stateGet)
  const [attempt, setAttempt] = useState(0)
  const hasFailed = state.error !== undefined
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: state.isLoading || state.isLoadingMore,
    hasFailed,
    attempt: `${attempt} ${key}`,
    onBack: () => {
      if (hasFailed || isLate) retry()
    },
  })
  const retry = () => {
    setAttempt(attempt + 1)
    list.retry()
  }
  useEffect(() => list.start(), [list])
  useEffect(() => {
    if (memory?.get(nameInMemory) === list) list.refresh()
    else memory?.set(nameInMemory, list)
  }, [list, memory, nameInMemory])

  const shown = isGivenUp ? { ...state, isLoading: false, isLoadingMore: false, error: SERVICE_SILENT } : state
  return { ...shown, loadMore: list.loadMore, refresh: list.refresh, retry }
}
