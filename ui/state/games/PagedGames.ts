import { createStore } from 'zustand'
import type { UserGamesQuery } from '../../../common/channel'
import type { Id, UserGame } from '../../../common/records'
import { isServiceFailure, serviceContentOrThrow } from '../../../common/serviceAnswer'
import { ipcErrorMessage } from '../loader/channelErrors'

export interface PagedGamesState {
  /** What has arrived, by page number from 1 on. */
  pageData: ReadonlyMap<number, UserGame[]>
  /** All games that pass the filters. */
  total: number
  /** Games on a page. */
  limit: number
  /** True until the first page of the current filters has arrived or failed. */
  loading: boolean
  /** Why there is nothing to show; the first page is asked for again by itself. */
  error: string | null
}

// The pages kept ready around the one in view.
export const PAGED_GAMES_PAGES_BEHIND = 1
export const PAGED_GAMES_PAGES_AHEAD = 2

const RETRY_MS = 4000
/** A fast drag of the scroll bar passes dozens of pages, and asking for them all would keep the last one waiting. */
const STAY_MS = 100
// The pages beside the first one wait for this long, so that they do not delay its covers.
const AHEAD_DELAY_MS = 300

const stateEmpty = { pageData: new Map(), total: 0, loading: true, error: null }

/**
 * A long list of games of which only the pages near the view are asked for. Each request has a mark of its own, and
 * forgetting the mark drops its answer: no page of earlier filters, and none from before a removal, gets into the list.
 */
export class PagedGames {
  readonly store = createStore<PagedGamesState>()(() => ({ ...stateEmpty, limit: 1 }))
  private filters: UserGamesQuery = {}
  private readonly requests = new Map<number, symbol>()
  /** Held pages whose games have moved since; they stay in view until they have arrived anew. */
  private readonly outdated = new Set<number>()
  /** Failed pages wait for the retry, so that scrolling does not ask a failing service many times a second. */
  private readonly failed = new Set<number>()
  private pagesWanted: readonly number[] = []
  /** By page. Each runs until its page has been near the view for `STAY_MS`. */
  private readonly stayTimers = new Map<number, ReturnType<typeof setTimeout>>()
  private isCounted = false
  private retryTimer: ReturnType<typeof setTimeout> | undefined
  private aheadTimer: ReturnType<typeof setTimeout> | undefined

  /** Begins anew with other filters, at the page that the player is to see first. */
  async listOpen(filters: UserGamesQuery, limit: number, pageFirst = 1): Promise<void> {
    this.close()
    this.filters = filters
    this.isCounted = false
    this.outdated.clear()
    this.store.setState({ ...stateEmpty, limit })
    this.pagesWanted = [pageFirst]
    // The first page is loaded alone: its answer tells how many there are, and nothing delays its covers.
    await this.pageLoad(pageFirst)
  }

  /** Drops everything under way. */
  close(): void {
    this.requests.clear()
    this.failed.clear()
    clearTimeout(this.retryTimer)
    clearTimeout(this.aheadTimer)
    this.aheadTimer = undefined
    this.stayTimersClear()
  }

  /**
   * Loads the pages that are neither held nor under way, the first one first, once they have been wanted without a
   * break for a moment. None beyond the last one is ever loaded.
   */
  loadPages(pages: readonly number[]): void {
    this.pagesWanted = pages
    if (this.aheadTimer) return
    const wanted = new Set(pages.map((page) => Math.min(page, this.pageLast())))
    this.stayTimersClear(wanted)
    for (const page of wanted) {
      const isHeld = this.isPageLoaded(page) && !this.outdated.has(page)
      if (isHeld || this.requests.has(page) || this.failed.has(page) || this.stayTimers.has(page)) continue
      this.stayTimers.set(
        page,
        setTimeout(() => this.stayEnd(page), STAY_MS),
      )
    }
  }

  /** Asks for everything in view once more, without taking it away meanwhile. */
  refresh(pageFirst = 1): void {
    this.close()
    const { pageData, total } = this.store.getState()
    for (const page of pageData.keys()) if (page >= pageFirst) this.outdated.add(page)
    if (!pageData.size && !(this.isCounted && total === 0)) this.store.setState({ loading: true, error: null })
    this.loadPages(this.pagesWanted)
  }

  isPageLoaded = (page: number): boolean => this.store.getState().pageData.has(page)
  isPageLoading = (page: number): boolean => this.requests.has(page)

  /** Takes over what the service knows of a game. Only its word that the game is gone removes it, never a failure. */
  async gameRefresh(gameId: Id): Promise<{ isGone: boolean }> {
    const answer = await ipc.apiVantor.userGameGet(gameId)
    const isGone = isServiceFailure(answer) && answer?.statusCode === 404
    if (isGone) this.gameRemove(gameId)
    else if (!isServiceFailure(answer)) this.gameChange(gameId, answer)
    return { isGone }
  }

  gameChange(gameId: Id, changes: Partial<UserGame>): void {
    const pageData = new Map(this.store.getState().pageData)
    for (const [page, games] of pageData) {
      const index = games.findIndex((game) => game.gameId === gameId)
      const held = games[index]
      if (!held) continue
      pageData.set(
        page,
        games.with(index, {
          ...held,
          ...changes,
          game: changes.game ?? held.game,
          userFiles: changes.userFiles ?? held.userFiles,
        }),
      )
    }
    this.store.setState({ pageData })
  }

  /** Every later game moves up by one, so the game's page and those after it are loaded again. */
  gameRemove(gameId: Id): void {
    const { pageData, total } = this.store.getState()
    const pagesHit = [...pageData].filter(([, games]) => games.some((game) => game.gameId === gameId))
    if (!pagesHit.length) return
    const changed = new Map(pageData)
    for (const [page, games] of pagesHit)
      changed.set(
        page,
        games.filter((game) => game.gameId !== gameId),
      )
    this.store.setState({ pageData: changed, total: Math.max(0, total - 1) })
    this.refresh(Math.min(...pagesHit.map(([page]) => page)))
  }

  private pageLast(): number {
    if (!this.isCounted) return Number.POSITIVE_INFINITY
    const { total, limit } = this.store.getState()
    return Math.max(1, Math.ceil(total / limit))
  }

  private async pageLoad(page: number): Promise<void> {
    const { limit } = this.store.getState()
    const request = Symbol()
    const isCurrent = () => this.requests.get(page) === request
    this.requests.set(page, request)
    try {
      const answer = await ipc.apiVantor.userGamesGet({ ...this.filters, page, limit })
      const { data, total } = serviceContentOrThrow(answer, 'The games could not be loaded.')
      if (isCurrent()) this.pageTake(page, data, total)
    } catch (error) {
      if (!isCurrent()) return
      console.error('Failed to fetch page:', page, error)
      this.requests.delete(page)
      this.failed.add(page)
      clearTimeout(this.retryTimer)
      this.retryTimer = setTimeout(() => this.retry(), RETRY_MS)
      if (!this.store.getState().pageData.size) this.store.setState({ loading: false, error: ipcErrorMessage(error) })
    }
  }

  private pageTake(page: number, games: UserGame[], total: number): void {
    this.requests.delete(page)
    this.outdated.delete(page)
    const isFirst = !this.isCounted || this.store.getState().loading
    this.isCounted = true
    const pageData = new Map(this.store.getState().pageData)
    if (games.length) pageData.set(page, games)
    else pageData.delete(page)
    // A list that has become shorter than the page which the player left is shown from its last page on.
    const isBeyondLast = total > 0 && !pageData.size
    this.store.setState({ pageData, total, loading: isBeyondLast, error: null })
    if (isBeyondLast) void this.pageLoad(this.pageLast())
    else if (isFirst) this.aheadStart(page)
  }

  private aheadStart(page: number): void {
    this.pagesWanted = pagesAround(page, page)
    this.aheadTimer = setTimeout(() => {
      this.aheadTimer = undefined
      this.loadPages(this.pagesWanted)
    }, AHEAD_DELAY_MS)
  }

  /** A page beside the view may have been there longer than the one in view, which goes first all the same. */
  private stayEnd(page: number): void {
    for (const due of new Set([this.pagesWanted[0] ?? page, page])) {
      const timer = this.stayTimers.get(due)
      if (timer === undefined) continue
      clearTimeout(timer)
      this.stayTimers.delete(due)
      void this.pageLoad(due)
    }
  }

  private stayTimersClear(pagesKept: ReadonlySet<number> = new Set()): void {
    for (const [page, timer] of this.stayTimers) {
      if (pagesKept.has(page)) continue
      clearTimeout(timer)
      this.stayTimers.delete(page)
    }
  }

  private retry(): void {
    this.failed.clear()
    this.loadPages(this.pagesWanted)
  }
}

/** The pages to keep ready while the player sees those from `first` to `last`, which come first in the list. */
export function pagesAround(first: number, last: number): number[] {
  const start = Math.max(1, first - PAGED_GAMES_PAGES_BEHIND)
  const pages = Array.from({ length: last + PAGED_GAMES_PAGES_AHEAD - start + 1 }, (_, index) => start + index)
  return [...pages.filter((page) => page >= first), ...pages.filter((page) => page < first)]
}
