import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { UserGamesQuery } from '../../../common/channel'
import type { Page, UserGame } from '../../../common/records'
import type { ServiceAnswer } from '../../../common/serviceAnswer'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { PagedGames, pagesAround } from './PagedGames'

const LIMIT = 10
let titles: string[] = []
let core: IpcStandIn

/**
 * Pages count from 1: with a limit of 10, page 5 of 45 titles is the slice from 40 to 50, which
 * holds five games.
 */
const pageOf = ({ page = 1, limit = 0 }: UserGamesQuery = {}) => ({
  data: titles.slice((page - 1) * limit, page * limit).map((gameId) => ({ gameId }) as UserGame),
  total: titles.length,
})

beforeEach(() => {
  // Only the timeouts are faked; promises settle as usual, which the async advancing of the clock
  // relies on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  titles = Array.from({ length: 45 }, (_, index) => `g${index}`)
  core = ipcStandIn({ apiVantor: { userGamesGet: pageOf } })
})

afterEach(() => void vi.useRealTimers())

const pagesAsked = () => core.callsOf('apiVantor', 'userGamesGet').map(([query]) => (query as UserGamesQuery).page)
/**
 * Long enough for the 300 ms before the neighbouring pages and the 100 ms that a page must stay
 * wanted, yet shorter than the 4000 ms before a retry.
 */
const answersSettle = () => vi.advanceTimersByTimeAsync(1000)

/** A page that arrives when the test says so. */
function pageLate() {
  // The promise runs its callback at once, so this placeholder is already replaced by the real
  // resolver when `arrive` is returned.
  let arrive = (_page: Page<UserGame>) => {}
  const page = new Promise<Page<UserGame>>((resolve) => {
    arrive = resolve
  })
  return { page, arrive }
}

/** The games that the list holds, each at its place; "-" where the page is missing. */
function gamesHeld(games: PagedGames): string[] {
  const { pageData, total, limit } = games.store.getState()
  // With a limit of 10, index 12 is looked up on page 2 at place 2.
  return Array.from(
    { length: total },
    (_, index) => pageData.get(Math.floor(index / limit) + 1)?.[index % limit]?.gameId ?? '-',
  )
}

test('pages are asked for once each, near the view only, and never beyond the last', async () => {
  const games = new PagedGames()
  await games.listOpen({}, LIMIT)
  await answersSettle()
  expect(pagesAsked()).toEqual([1, 2, 3])
  // Wants 3, 4, 5, 6 and 2. Page 6 is cut down to 5, the last, and 2 and 3 are held, so only 4 and
  // 5 are left to ask for.
  games.loadPages(pagesAround(3, 4))
  games.loadPages(pagesAround(3, 5))
  await answersSettle()
  expect(pagesAsked()).toEqual([1, 2, 3, 4, 5])
  expect(gamesHeld(games)).toEqual(titles)
})

// Page 9 of 45 games comes back empty but with the total, so the list goes on to page 5, the last,
// and then loads its neighbour 4. From page 4, the wanted 6 becomes 5, and 3 follows as the page
// behind.
test.each([
  { left: 4, asked: [4, 5, 3] },
  { left: 9, asked: [9, 5, 4] },
])('the list opens at page $left, where the player left it, or at its end', async ({ left, asked }) => {
  const games = new PagedGames()
  await games.listOpen({}, LIMIT, left)
  await answersSettle()
  expect(pagesAsked()).toEqual(asked)
  expect(games.store.getState()).toMatchObject({ loading: false, total: 45 })
})

test('pages that a fast drag passes are not asked for, and the one in view comes first', async () => {
  titles = Array.from({ length: 1000 }, (_, index) => `g${index}`)
  const games = new PagedGames()
  await games.listOpen({}, LIMIT)
  await answersSettle()
  // A page is wanted for five steps of 10 ms, from three before it to one after it, so its 100 ms
  // never run out during the drag. Page 79 has waited longest when the drag ends, but its timer
  // sends 80, the first wanted, ahead of it.
  for (let page = 5; page <= 80; page++) {
    games.loadPages(pagesAround(page, page + 1))
    await vi.advanceTimersByTimeAsync(10)
  }
  await answersSettle()
  expect(pagesAsked()).toEqual([1, 2, 3, 80, 79, 81, 82, 83])
})

test('a late page of the earlier filters does not get into the list', async () => {
  const late = pageLate()
  core.answersAdd({
    apiVantor: { userGamesGet: (query) => (query?.startingLetter ? pageOf(query) : late.page) },
  })
  const games = new PagedGames()
  void games.listOpen({}, LIMIT)
  titles = ['b1', 'b2']
  await games.listOpen({ startingLetter: 'B' }, LIMIT)
  // The second opening has replaced the request mark of page 1, so this answer must change neither
  // the games nor the total.
  late.arrive({ data: [{ gameId: 'old' } as UserGame], total: 400 })
  await answersSettle()
  expect(gamesHeld(games)).toEqual(['b1', 'b2'])
})

test('after a removal no game is out of reach, though a page from before it was still under way', async () => {
  const games = new PagedGames()
  await games.listOpen({}, LIMIT)
  await answersSettle()
  const late = pageLate()
  core.answersAdd({ apiVantor: { userGamesGet: () => late.page } })
  games.loadPages([2, 3, 4])
  const before = pageOf({ page: 4, limit: LIMIT })
  core.answersAdd({ apiVantor: { userGamesGet: pageOf } })
  titles = titles.filter((title) => title !== 'g12')
  // g12 is on page 2, so pages 2 and 3 count as outdated and are loaded again with 4, while page 1
  // stays as it is.
  games.gameRemove('g12')
  expect(gamesHeld(games)).not.toContain('g12')
  late.arrive(before)
  await answersSettle()
  // Page 5 has not been wanted yet, so only the first four pages can be compared here.
  expect(gamesHeld(games).slice(0, 40)).toEqual(titles.slice(0, 40))
  games.loadPages([5])
  await answersSettle()
  expect(gamesHeld(games)).toEqual(titles)
})

test('a refused page is no empty list, and is asked for again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const refusal: ServiceAnswer<Page<UserGame>> = { statusCode: 500, message: 'The service is tired' }
  core.answersAdd({ apiVantor: { userGamesGet: () => refusal } })
  const games = new PagedGames()
  await games.listOpen({}, LIMIT, 2)
  expect(games.store.getState()).toMatchObject({ loading: false, error: 'The service is tired' })
  // Page 2 has failed and waits for the retry, and the repeated call finds the timer of page 1
  // already running, so just one more request goes out.
  games.loadPages([1, 2])
  games.loadPages([1, 2])
  await vi.advanceTimersByTimeAsync(100)
  expect(pagesAsked()).toEqual([2, 1])

  core.answersAdd({ apiVantor: { userGamesGet: (query) => (query?.page === 3 ? refusal : pageOf(query)) } })
  // Well past the 4000 ms of the retry, which loads pages 1 and 2; page 3 then follows as a page
  // ahead and is refused.
  await vi.advanceTimersByTimeAsync(10_000)
  games.loadPages([2, 3])
  await vi.advanceTimersByTimeAsync(100)
  // A refusal once games are held leaves them in place: 20 games, then 25 gaps up to the total of
  // 45.
  expect(gamesHeld(games)).toEqual([...titles.slice(0, 20), ...Array(25).fill('-')])
  core.answersAdd({ apiVantor: { userGamesGet: pageOf } })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(gamesHeld(games).slice(0, 30)).toEqual(titles.slice(0, 30))
  expect(games.store.getState().error).toBeNull()
})

test('what changed of a game shows at once, and its files stay when the change has none', async () => {
  const userFiles = [{ id: 'f' }] as UserGame['userFiles']
  core.answersAdd({ apiVantor: { userGamesGet: () => ({ data: [{ gameId: 'a', userFiles } as UserGame], total: 1 }) } })
  const games = new PagedGames()
  await games.listOpen({}, LIMIT)
  // A plain spread would overwrite the files with undefined; the held ones are put back. The
  // `game` key that the change also writes as undefined does not matter to toEqual.
  games.gameChange('a', { title: 'Mine', userFiles: undefined })
  expect(games.store.getState().pageData.get(1)).toEqual([{ gameId: 'a', userFiles, title: 'Mine' }])
})
