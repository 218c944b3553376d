import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { UserGamesQuery } from '../../../common/channel'
import type { Id, UserGame } from '../../../common/records'
import { SERVICE_SILENT } from '../loader/channelErrors'
import { useAnswerWait } from '../loader/useAnswerWait'
import { PagedGames, type PagedGamesState } from './PagedGames'
import { libraryQueryOf, type SystemFilters } from './SystemFilters'
import { useSystemFilters, useSystemFiltersAreLoaded, useSystemFiltersStore } from './SystemFiltersStore'
import { useSystemCode } from './useSystemCode'

export interface PagedUserGamesValue extends PagedGamesState {
  /** By its place in the whole list, from 0 on; nothing while its page is not there. */
  getGameAtIndex(index: number): UserGame | undefined
  isPageLoaded(page: number): boolean
  isPageLoading(page: number): boolean
  isInitialLoading(): boolean
  loadPages(pages: readonly number[]): void
  /** Asks anew for what is in view. */
  refresh(): void
  /** Keeps the place for the next visit. Cheap enough for every scroll event. */
  saveScrollState(offset: number, page: number): void
  getSavedScrollOffset(): number
  /** Asks the service what has become of one game. */
  refreshUserGameByGameId(gameId: Id): Promise<{ isGone: boolean }>
  mergeUserGameByGameId(gameId: Id, changes: Partial<UserGame>): void
  removeUserGameByGameId(gameId: Id): void
}

/** The library and the TV mode remember a place each. */
const scrollFields = {
  library: { offset: 'infiniteScrollOffset', page: 'infiniteLoadedPages' },
  bigPicture: { offset: 'bigPictureInfiniteScrollOffset', page: 'bigPictureInfiniteLoadedPages' },
} as const satisfies Record<string, Record<string, keyof SystemFilters>>

const SCROLL_TOP: Partial<SystemFilters> = {
  infiniteScrollOffset: 0,
  infiniteLoadedPages: 1,
  bigPictureInfiniteScrollOffset: 0,
  bigPictureInfiniteLoadedPages: 1,
}

const SCROLL_SAVE_DELAY_MS = 300

const noop = () => {}
const PagedUserGamesContext = createContext<PagedUserGamesValue>({
  pageData: new Map(),
  total: 0,
  limit: 1,
  loading: true,
  error: null,
  getGameAtIndex: () => undefined,
  isPageLoaded: () => false,
  isPageLoading: () => false,
  isInitialLoading: () => true,
  loadPages: noop,
  refresh: noop,
  saveScrollState: noop,
  getSavedScrollOffset: () => 0,
  refreshUserGameByGameId: async () => ({ isGone: false }),
  mergeUserGameByGameId: noop,
  removeUserGameByGameId: noop,
})

export const usePagedUserGames = (): PagedUserGamesValue => useContext(PagedUserGamesContext)

interface PagedUserGamesProviderProps {
  children: ReactNode
  scrollPersistence?: keyof typeof scrollFields
}

/** The games of the system in the address, page by page. Takes a `key` of its own for each system. */
export function PagedUserGamesProvider({ children, scrollPersistence = 'library' }: PagedUserGamesProviderProps) {
  const systemCode = useSystemCode()
  const filters = useSystemFilters(systemCode)
  const areFiltersLoaded = useSystemFiltersAreLoaded(systemCode)
  const [games] = useState(() => new PagedGames())
  const listState = useStore(games.store)
  const viewOpened = useRef<string>(undefined)
  const scrollSave = useRef<{ timer: ReturnType<typeof setTimeout>; run: () => void }>(undefined)
  const fields = scrollFields[scrollPersistence]

  useEffect(() => {
    if (systemCode) void useSystemFiltersStore.getState().initSystemFilters(systemCode)
  }, [systemCode])

  const { limit, cardSize } = filters
  const query = JSON.stringify(gamesQuery(systemCode, filters))
  // Another card size leaves no scroll position valid.
  const view = `${query} ${limit} ${cardSize}`
  useEffect(() => {
    if (!areFiltersLoaded || !systemCode) return
    const { getFilters, updateSystemFilters } = useSystemFiltersStore.getState()
    if (viewOpened.current !== undefined && viewOpened.current !== view) {
      clearTimeout(scrollSave.current?.timer)
      scrollSave.current = undefined
      updateSystemFilters(systemCode, SCROLL_TOP)
    }
    viewOpened.current = view
    games.listOpen(JSON.parse(query), limit, getFilters(systemCode)[fields.page] || 1)
  }, [games, areFiltersLoaded, systemCode, query, limit, view, fields])

  useEffect(
    () => () => {
      games.close()
      clearTimeout(scrollSave.current?.timer)
      scrollSave.current?.run()
    },
    [games],
  )

  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: listState.loading,
    hasFailed: listState.error !== null,
    attempt: view,
    onBack: () => {
      if (isLate || listState.error !== null) games.refresh()
    },
  })
  const state = useMemo(
    () => (isGivenUp ? { ...listState, loading: false, error: SERVICE_SILENT } : listState),
    [listState, isGivenUp],
  )

  const value = useMemo<PagedUserGamesValue>(
    () => ({
      ...state,
      getGameAtIndex: (index) => state.pageData.get(Math.floor(index / state.limit) + 1)?.[index % state.limit],
      isPageLoaded: games.isPageLoaded,
      isPageLoading: games.isPageLoading,
      isInitialLoading: () => state.loading,
      loadPages: (pages) => games.loadPages(pages),
      refresh: () => games.refresh(),
      saveScrollState: (offset, page) => {
        clearTimeout(scrollSave.current?.timer)
        const run = () => {
          scrollSave.current = undefined
          useSystemFiltersStore
            .getState()
            .updateSystemFilters(systemCode, { [fields.offset]: offset, [fields.page]: page })
        }
        scrollSave.current = { timer: setTimeout(run, SCROLL_SAVE_DELAY_MS), run }
      },
      getSavedScrollOffset: () => useSystemFiltersStore.getState().getFilters(systemCode)[fields.offset],
      refreshUserGameByGameId: (gameId) => games.gameRefresh(gameId),
      mergeUserGameByGameId: (gameId, changes) => games.gameChange(gameId, changes),
      removeUserGameByGameId: (gameId) => games.gameRemove(gameId),
    }),
    [state, games, systemCode, fields],
  )
  return <PagedUserGamesContext value={value}>{children}</PagedUserGamesContext>
}

function gamesQuery(systemCode: string, filters: SystemFilters): UserGamesQuery {
  const sortBy = filters.sortBy || 'title'
  return {
    ...libraryQueryOf(systemCode, filters),
    sortBy: sortBy.startsWith('rating') ? 'rating' : 'title',
    sortDirection: sortBy.endsWith('_desc') ? 'DESC' : 'ASC',
  }
}
