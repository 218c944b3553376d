import { renderHook, waitFor } from '@testing-library/react'
import { MemoryRouter, useLocation } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserGame } from '../../common/records'
import type { ServiceAnswer } from '../../common/serviceAnswer'
import { toastError, toastSuccess } from '../kit/AppToasts'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { answerLater } from '../testing/answerLater'
import { type IpcStandIn, ipcStandIn } from '../testing/ipcStandIn'
import { type LaunchItem, useAchievementGameLauncher, usePlayJamGameLauncher } from './useCardGameLauncher'

vi.mock('../kit/AppToasts', () => ({ toastSuccess: vi.fn(), toastError: vi.fn() }))

let core: IpcStandIn
const item: LaunchItem = { appGameId: 'game', systemCode: 'SNES' }
const files = (...ids: string[]) => ids.map((id) => ({ id, systemCode: 'SNES', path: `/${id}` }))
const toasts = () => [toastError, toastSuccess].flatMap((toast) => vi.mocked(toast).mock.calls.map(([text]) => text))

/** Presses "Play" on a card of a game. */
async function play(pressed: LaunchItem, launcherOs: 'LINUX' | 'WEB' | null = 'LINUX') {
  const launcher = launcherOs ? ({ os: launcherOs } as never) : null
  useUserEmulatorStore.setState({ isLoaded: true, getLauncherForUserFile: () => launcher })
  const { result } = renderHook(() => ({ launcher: useAchievementGameLauncher(), location: useLocation() }), {
    wrapper: MemoryRouter,
  })
  await Promise.all([result.current.launcher.playGame(pressed), result.current.launcher.playGame(pressed)])
  const placeGet = () => `${result.current.location.pathname}${result.current.location.search}`
  return { placeGet, started: core.callsOf('apiJobQueue', 'launchChainAdd').map(([file]) => file) }
}

beforeEach(() => {
  vi.clearAllMocks()
  core = ipcStandIn({ apiJobQueue: { launchChainAdd: () => ({ launchId: '1', stateJobId: null, execJobId: 'exec' }) } })
})

test.each<{
  why: string
  answer: ServiceAnswer<unknown>
  os?: 'WEB' | null
  started?: string
  place?: string
  text?: string
}>([
  { why: 'the only file', answer: { id: 'mine', userFiles: files('a'), defaultUserFileId: 'gone' }, started: 'a' },
  {
    why: 'the favourite file',
    answer: { id: 'mine', userFiles: files('a', 'b'), defaultUserFileId: 'b' },
    started: 'b',
  },
  {
    why: 'nothing of several versions, but offers them',
    answer: { id: 'mine', userFiles: files('a', 'b') },
    place: '/library/games/game?id=game&code=SNES',
    text: 'Multiple versions available. Choose one on the game page.',
  },
  {
    why: 'the in-app emulator',
    answer: { id: 'mine', userFiles: files('a') },
    os: 'WEB',
    place: '/webEmulator/play?id=game&userFileId=a',
  },
  {
    why: 'nothing without an emulator',
    answer: { id: 'mine', userFiles: files('a') },
    os: null,
    text: 'Install an emulator for SNES from the emulators page first.',
  },
  {
    why: 'nothing outside the library',
    answer: { statusCode: 404, message: 'Not found' },
    text: 'No game file found for this title.',
  },
  {
    why: 'nothing that the service refuses',
    answer: { statusCode: 500, message: 'Out of order' },
    text: 'Out of order',
  },
])('a card starts $why', async ({ answer, os = 'LINUX', started, place = '/', text }) => {
  core.answersAdd({ apiVantor: { userGameGet: () => answer as UserGame } })
  const outcome = await play(item, os as 'LINUX')
  await waitFor(() => expect(outcome.placeGet()).toBe(place))
  expect(outcome.started).toMatchObject(started ? [{ id: started }] : [])
  expect(toasts()).toEqual(text ? [text] : [])
})

test('a press waits for the emulators, and tells why they could not be loaded', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const userGame = { id: 'mine', userFiles: files('a') } as UserGame
  const emulators = { installCatalog: {}, launcherChoiceBySystem: { SNES: { emulatorExe: 'native' } } } as never
  const late = answerLater<ServiceAnswer<never>>()
  const answers = [{ statusCode: 500, message: 'Out of order' } as ServiceAnswer<never>, late.answer()]
  core.answersAdd({
    apiVantor: { userGameGet: () => userGame, userEmulatorsGet: () => answers.shift()! },
    apiLocalStorage: { set: () => undefined },
  })
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
  const { result } = renderHook(useAchievementGameLauncher, { wrapper: MemoryRouter })
  await result.current.playGame(item)
  expect(toasts()).toEqual(['Your emulators could not be loaded. Out of order'])
  vi.useFakeTimers()
  const silent = result.current.playGame(item)
  await vi.advanceTimersByTimeAsync(8000)
  await silent
  vi.useRealTimers()
  expect(toasts()).toContain('Your emulators could not be loaded. The online service does not answer.')
  late.resolve(emulators)
  await result.current.playGame(item)
  expect(core.callsOf('apiJobQueue', 'launchChainAdd')).toMatchObject([[{ id: 'a' }, { exe: 'native' }]])
})

test('a card without a game of the catalogue says so', async () => {
  await play({ systemCode: 'SNES' })
  renderHook(usePlayJamGameLauncher, { wrapper: MemoryRouter }).result.current.openGamePage({ appGameId: 'game' })
  expect(new Set(toasts())).toEqual(
    new Set(['This game is not linked in your library yet.', 'This PlayJam title is not linked in your library yet.']),
  )
})
