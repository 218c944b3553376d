import { act, render, screen } from '@testing-library/react'
import toast from 'react-hot-toast'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Game, RaLookup, RaUserGameProgress } from '../../../common/records'
import { AppToastHost } from '../../kit/AppToasts'
import { accountStoresClear } from '../../state/account/accountStores'
import { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import { ipcStandIn } from '../../testing/ipcStandIn'
import { WebEmulatorContext, type WebEmulatorSession } from '../session/WebEmulatorSession'
import { RaNotices } from './RaNotices'

const SITE = 'https://ra.example/dorequest.php'
const PICTURE = 'https://media.ra.example/Images/7.png'
const achievement = { raAchievementId: 5, title: 'Five Points', description: 'Get five.', points: 5, badgeName: '5' }
const lookup: RaLookup = {
  pendingHydration: false,
  raGame: { raGameId: 7, gameId: 'game', title: 'Quest', imageIcon: '' },
  achievements: [achievement],
}
const nothingEarned: RaUserGameProgress = {
  numAchievements: 1,
  numAwardedToUser: 0,
  numAwardedToUserHardcore: 0,
  unlocks: {},
}

/** The core asks the site for something. Null: the site cannot be reached. */
const ask = (query: string, answer: Response | null = new Response('{"Success":true}')) =>
  act(async () => {
    // Stays in place after this request, so it also answers the requests that the code under test
    // sends by itself.
    siteAnswer = answer
    await fetch(SITE, { method: 'POST', body: query }).catch(() => undefined)
  })
/**
 * A refusal has status 200 and gives its reason in the body, unlike `notFound`, where the status
 * alone tells.
 */
const refusal = (reason: string) => new Response(JSON.stringify({ Success: false, Error: reason }))
const notFound = () => new Response('', { status: 404 })
/**
 * `act` lets React render what the timers have caused before the DOM is read. `wait(0)` moves no
 * time and only lets due work finish.
 */
const wait = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)))
const banners = () => [...document.querySelectorAll('.unlock-toast-banner')].map(({ textContent }) => textContent)
const descriptions = () => [...document.querySelectorAll('.unlock-toast .line-clamp-2')].map((text) => text.textContent)
let siteAnswer: Response | null
/**
 * The bodies in the order of the requests. A fetch without options, such as that of the picture,
 * is noted as the text "undefined".
 */
const requests: string[] = []

const disk = new Map<string, unknown>()

async function playerOpen({ isHardcore = false, progress = nothingEarned } = {}) {
  const core = ipcStandIn({
    apiLocalStorage: { get: (key) => disk.get(key), set: (key, value) => void disk.set(key, value) },
    apiVantor: {
      raHashLookup: () => lookup,
      raUserGameProgress: () => progress,
      raUserCompletionProgress: () => ({ noCredentials: true }),
    },
  })
  accountStoresClear()
  // Without an `idRa` the id 7 has to come from `raHashLookup`.
  useGameDetailsStore.setState({ game: { id: 'game', title: 'Quest', idRa: null } as Game })
  const session = { userFile: { fileHash: 'hash' }, retroAchievementsHardcore: isHardcore } as WebEmulatorSession
  const { unmount } = render(
    <WebEmulatorContext value={session}>
      <RaNotices gameId="game" isGameShown />
    </WebEmulatorContext>,
  )
  render(<AppToastHost />)
  await wait(0)
  // `leave` unmounts the notices but not the toast host, so a toast that comes after the end of
  // the game can still be read.
  return { ...core, leave: unmount }
}

beforeEach(() => {
  vi.useFakeTimers()
  disk.clear()
  requests.length = 0
  vi.stubGlobal('fetch', async (_: string, options?: RequestInit) => {
    requests.push(String(options?.body))
    if (!siteAnswer) throw new TypeError('Failed to fetch')
    // A body can be read only once. The clone lets one answer serve several requests.
    return siteAnswer.clone()
  })
})

afterEach(() => {
  // The library keeps its toasts outside the rendered tree, and they would show up in the next
  // test.
  toast.remove()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('the notice waits for the picture of the game, and names hardcore mode as well', async () => {
  await playerOpen({ isHardcore: true })
  await ask('r=startsession&g=7')
  // Less than the 1200 ms that the notice waits for a picture, so there may be no banner yet.
  await wait(1000)
  expect(banners()).toEqual([])
  await act(async () => void (await fetch(PICTURE)))
  expect(banners().sort()).toEqual(['RetroAchievements Active', 'RetroAchievements Hardcore'])
  expect(document.querySelector('.unlock-toast img')?.getAttribute('src')).toBe(PICTURE)
  // The same session once more, with time for a picture wait to run out, must not add a third
  // banner.
  await ask('r=startsession&g=7')
  await wait(1300)
  expect(banners()).toHaveLength(2)
})

test('a version without achievements is told once, and nothing claims the contrary later', async () => {
  await playerOpen()
  await ask('r=achievementsets&g=7', notFound())
  await ask('r=startsession&g=7', notFound())
  // This answer is a success, but the 404s have ruled the game out, so no Active notice may
  // follow.
  await ask('r=startsession&g=7')
  await wait(2000)
  expect(banners()).toEqual(['RetroAchievements Unavailable'])
  screen.getByText('Try a different version.')
})

test('achievements are on once the site has accepted the session, not when it only knows the game', async () => {
  await playerOpen({ isHardcore: true })
  await ask('r=login2')
  await ask('r=achievementsets&g=7')
  await act(async () => void (await fetch(PICTURE)))
  // The wait for a session is 6000 ms and begins anew with the answer to `achievementsets`. 5900
  // ms stay below it, and the next 200 ms pass it.
  await wait(5900)
  expect(banners()).toEqual([])
  await wait(200)
  expect(banners()).toEqual(['RetroAchievements Not Active'])
})

test.each([
  { why: 'refused', answer: refusal('Invalid user/password combination.'), text: /^The sign-in was refused/ },
  { why: 'out of reach', answer: null, text: /cannot be reached/ },
  { why: 'down', answer: new Response('<html>', { status: 503 }), text: /cannot be reached/ },
])('a sign-in that is $why is told once', async ({ answer, text }) => {
  await playerOpen()
  for (let tries = 0; tries < 3; tries++) await ask('r=login2', answer)
  await wait(1000)
  expect(descriptions()).toEqual([expect.stringMatching(text)])
})

test('an unlock that the site has not taken waits on the disk for the next start of its game', async () => {
  // `u`, `a` and `h` identify the unlock, and `m` ties it to the file of the game. `t` is the
  // token of the session, which must not reach the disk.
  const award = 'r=awardachievement&u=Ada&t=secret&a=5&h=1&m=hash&v=signature'
  const { leave } = await playerOpen()
  // No answer, a page instead of JSON, and a refusal within the session that earned it: none of
  // the three settles the unlock, so it stays stored.
  await ask(award, null)
  await ask(award, new Response('<html>Sign in to this network</html>'))
  await ask(award, refusal('The access token has expired.'))
  expect(banners()).toEqual([])
  leave()
  // The message comes only after the 3000 ms that late answers are given.
  await wait(3000)
  screen.getByText(/"Five Points" has not reached RetroAchievements yet/)
  expect(JSON.stringify([...disk])).not.toContain('secret')

  await playerOpen()
  const session = (user: string, hash: string) => ask(`r=startsession&u=${user}&t=new&g=7&m=${hash}`)
  requests.length = 0
  // Neither start may send the unlock: the first has another user, the second another file. The
  // count of two covers just these requests.
  await session('Bob', 'hash')
  await session('Ada', 'other')
  await wait(0)
  expect(requests).toHaveLength(2)
  // Differs from the stored "Ada" in case only, which must still match.
  await session('ada', 'hash')
  // This reason has to count as success: the toast appears and the stored list ends up empty.
  siteAnswer = refusal('User already has this achievement unlocked.')
  await wait(0)
  // Compared as objects, so the order of the fields does not matter. Only the token differs from
  // the first request.
  expect(Object.fromEntries(new URLSearchParams(requests.at(-1)))).toEqual(
    Object.fromEntries(new URLSearchParams(award.replace('secret', 'new'))),
  )
  expect(banners()).toContain('Hardcore Unlocked!+5 pts')
  expect(disk.get('RA_UNLOCKS_UNSENT')).toEqual([])
})

test('after a refused progress no unlock waits for the next answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const core = await playerOpen({ progress: { statusCode: 500, message: 'Down' } as never })
  // From here a load of the progress never ends. The toasts can only appear because the refusal
  // before it already counts as the first answer.
  core.answersAdd({ apiVantor: { raUserGameProgress: () => new Promise<never>(() => {}) } })
  for (const hardcore of ['0', '0', '1']) await ask(`r=awardachievement&a=5&h=${hardcore}`)
  expect(banners().sort()).toEqual(['Achievement Unlocked!+5 pts', 'Hardcore Earned!+5 pts'])
})

// Each entry of `awards` is the `h` field of one request, "1" for hardcore. Hardcore covers
// softcore, so "1" then "0" shows one toast, while "0" then "1" shows two.
test.each<{ why: string; progress?: RaUserGameProgress; awards: string[]; shown: string[] }>([
  { why: 'reported twice', awards: ['0', '0'], shown: ['Achievement Unlocked!+5 pts'] },
  {
    why: 'earned in both modes',
    awards: ['0', '1', '1'],
    shown: ['Achievement Unlocked!+5 pts', 'Hardcore Earned!+5 pts'],
  },
  { why: 'earned at once in hardcore mode', awards: ['1', '0'], shown: ['Hardcore Unlocked!+5 pts'] },
  {
    why: 'earned long ago',
    progress: { ...nothingEarned, unlocks: { 5: { earnedAt: '2026-01-01T00:00:00Z', earnedAtHardcore: null } } },
    awards: ['0'],
    shown: [],
  },
])('an achievement $why shows $shown', async ({ progress, awards, shown }) => {
  await playerOpen({ progress })
  for (const hardcore of awards) await ask(`r=awardachievement&a=5&h=${hardcore}`)
  // The banners are sorted, so `shown` has to be listed in sorted order too.
  expect(banners().sort()).toEqual(shown)
})
