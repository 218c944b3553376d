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
  ...{ numAchievements: 1, numAwardedToUser: 0, numAwardedToUserHardcore: 0 },
  unlocks: {},
}

/** The core asks the site for something. */
const ask = (query: string, isRefused = false) =>
  act(async () => {
    siteStatus = isRefused ? 404 : 200
    await fetch(SITE, { method: 'POST', body: query })
  })
const wait = (ms: number) => act(async () => void (await vi.advanceTimersByTimeAsync(ms)))
const banners = () => [...document.querySelectorAll('.unlock-toast-banner')].map(({ textContent }) => textContent)
let siteStatus = 200

async function playerOpen({ isHardcore = false, progress = nothingEarned } = {}) {
  const core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      raHashLookup: () => lookup,
      raUserGameProgress: () => progress,
      raUserCompletionProgress: () => ({ noCredentials: true }),
    },
  })
  accountStoresClear()
  useGameDetailsStore.setState({ game: { id: 'game', title: 'Quest', idRa: null } as Game })
  const session = { userFile: { fileHash: 'hash' }, retroAchievementsHardcore: isHardcore } as WebEmulatorSession
  render(
    <WebEmulatorContext value={session}>
      <RaNotices gameId="game" isGameShown />
      <AppToastHost />
    </WebEmulatorContext>,
  )
  await wait(0)
  return core
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', async () => new Response('{}', { status: siteStatus }))
})

afterEach(() => {
  toast.remove()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('the notice waits for the picture of the game, and names hardcore mode as well', async () => {
  await playerOpen({ isHardcore: true })
  await ask('r=startsession&g=7')
  await wait(1000)
  expect(banners()).toEqual([])
  await act(async () => void (await fetch(PICTURE)))
  expect(banners().sort()).toEqual(['RetroAchievements Active', 'RetroAchievements Hardcore'])
  expect(document.querySelector('.unlock-toast img')?.getAttribute('src')).toBe(PICTURE)
  await ask('r=startsession&g=7')
  await wait(1300)
  expect(banners()).toHaveLength(2)
})

test('a version without achievements is told once, and nothing claims the contrary later', async () => {
  await playerOpen()
  await ask('r=achievementsets&g=7', true)
  await ask('r=startsession&g=7', true)
  await ask('r=startsession&g=7')
  await wait(2000)
  expect(banners()).toEqual(['RetroAchievements Unavailable'])
  screen.getByText('Try a different version.')
})

test('a sign-in that no session follows is told after six seconds', async () => {
  await playerOpen()
  await ask('r=login2')
  await wait(5900)
  expect(banners()).toEqual([])
  await wait(200)
  expect(banners()).toEqual(['RetroAchievements Not Active'])
})

test('after a refused progress no unlock waits for the next answer', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const core = await playerOpen({ progress: { statusCode: 500, message: 'Down' } as never })
  core.answersAdd({ apiVantor: { raUserGameProgress: () => new Promise<never>(() => {}) } })
  for (const hardcore of ['0', '0', '1']) await ask(`r=awardachievement&a=5&h=${hardcore}`)
  expect(banners().sort()).toEqual(['Achievement Unlocked!+5 pts', 'Hardcore Earned!+5 pts'])
})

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
  expect(banners().sort()).toEqual(shown)
})
