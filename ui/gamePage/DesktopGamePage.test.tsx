import { act, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { LaunchChain } from '../../common/channel/jobQueue'
import type { Game, UserFile, UserGame } from '../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
// The route loads it only when a game starts, which takes longer on a busy machine than a test waits for a screen.
import '../playScreen/player/WebEmulatorPlayPage'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { answerLater } from '../testing/answerLater'
import type { IpcAnswers } from '../testing/ipcStandIn'
import { programOpen } from '../testing/programOpen'
import { displayNameCase } from './info/GameFacts'

const game = {
  id: 'game',
  title: 'Castle Quest',
  systemCode: 'SNES',
  description: 'A knight and a castle.',
  gameDevelopers: [{ developer: { name: 'ACE WORKS' } }],
  tags: ['Action', 'Action', 'Puzzle'].map((name, id) => ({ id: String(id), type: 'GENRE', name })),
  collections: [
    { id: 'castles', type: 'COLLECTION', name: 'Castles' },
    { id: 'quests', type: 'FRANCHISE', name: 'Quests' },
  ],
} as unknown as Game

const file = (id: string, fields: Partial<UserFile> = {}) =>
  ({
    id,
    gameId: 'game',
    systemCode: 'SNES',
    title: `Castle Quest ${id}`,
    path: `/roms/${id}.sfc`,
    ...fields,
  }) as UserFile

/** RetroArch and the in-app emulator with one core each for the system. */
const emulators = (chosen: 'ra' | 'web' = 'ra') => {
  const installed = (id: string, os: string) => ({
    userEmulatorId: id,
    emulatorId: `catalogue ${id}`,
    emulatorKind: 'CORE_FRONTEND',
    supportedSystems: ['SNES'],
    installedCores: [{ userEmulatorCoreId: `${id} core`, coreId: 'core', supportedSystems: ['SNES'] }],
    os,
  })
  return {
    installCatalog: {
      emulators: [
        { id: 'catalogue ra', os: 'LINUX' },
        { id: 'catalogue web', os: 'WEB' },
      ],
    },
    installedUserEmulators: [installed('web', 'WEB'), installed('ra', 'LINUX')],
    launcherChoiceBySystem: { SNES: { userEmulatorId: chosen, userEmulatorCoreId: `${chosen} core` } },
  } as never
}

const pageOpen = (userFiles: UserFile[], answers: IpcAnswers = {}, userGame: Partial<UserGame> = {}) =>
  programOpen({
    path: '/library/games/game?id=game&code=SNES',
    stored: { TOKEN: 'good' },
    answers: {
      ...answers,
      apiJobQueue: {
        launchChainAdd: () => ({ launchId: '1', stateJobId: 'state', execJobId: 'exec' }),
        ...answers.apiJobQueue,
      },
      apiVantor: {
        gameGet: () => game,
        userGameGet: () =>
          ({ id: 'mine', gameId: 'game', systemCode: 'SNES', game, userFiles, ...userGame }) as UserGame,
        userEmulatorsGet: () => emulators(),
        ...answers.apiVantor,
      },
    },
  })

const playPress = async () => userEvent.click(await screen.findByRole('button', { name: 'PLAY' }))

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  useUserEmulatorStore.setState(useUserEmulatorStore.getInitialState(), true)
  useGameDetailsStore.setState(useGameDetailsStore.getInitialState(), true)
})

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('one press starts the game in the emulator that is chosen; a second does nothing', async () => {
  const queue = answerLater<LaunchChain>()
  const { core } = await pageOpen([file('a')], { apiJobQueue: { launchChainAdd: queue.answer } })
  await playPress()
  const button = await screen.findByRole('button', { name: 'Game in progress ...' })
  await userEvent.click(button)
  const launches = core.callsOf('apiJobQueue', 'launchChainAdd')
  expect(launches).toHaveLength(1)
  expect(launches[0]).toMatchObject([{ id: 'a' }, { id: 'ra', cores: [{ id: 'ra core', primary: true }] }])

  await act(async () => queue.resolve({ launchId: '1', stateJobId: null, execJobId: null }))
  await screen.findByText('Could not start the game.')
  expect(await screen.findByRole('button', { name: 'PLAY' })).toBe(button)
})

test.each<{ why: string; files: UserFile[]; userGame?: Partial<UserGame>; choices: string[]; started: string }>([
  {
    why: 'the player picks one of several versions',
    files: [file('eu', { region: 'EU' }), file('us', { region: 'US' })],
    userGame: { defaultUserFileId: 'gone' },
    choices: ['Castle Quest us', 'Castle Quest eu'],
    started: 'us',
  },
  {
    why: 'versions of a PC game are told apart by their file names',
    files: [file('one', { path: 'C:\\Games\\quest.exe' }), file('two', { path: '/games/quest-hd.sh ' })],
    userGame: { systemCode: 'PC' },
    choices: ['quest.exe', 'quest-hd.sh'],
    started: 'one',
  },
  {
    why: 'the favourite version starts without a question',
    files: [file('eu'), file('us')],
    userGame: { defaultUserFileId: 'us' },
    choices: [],
    started: 'us',
  },
])('$why', async ({ files, userGame, choices, started }) => {
  const { core } = await pageOpen(files, {}, userGame)
  await playPress()
  for (const choice of choices) screen.getByRole('button', { name: choice })
  if (choices[0]) await userEvent.click(screen.getByRole('button', { name: choices[0] }))
  await waitFor(() => expect(core.callsOf('apiJobQueue', 'launchChainAdd')).toMatchObject([[{ id: started }, {}]]))
})

test('"Back" returns to the game after a link on its page', async () => {
  await pageOpen([file('a')], { apiVantor: { collectionGet: () => Promise.reject(new Error('gone')) } })
  await userEvent.click(await screen.findByRole('link', { name: 'Castles' }))
  expect(window.location.pathname).toBe('/library/collections')
  await userEvent.click(screen.getByRole('button', { name: 'Back' }))
  expect(window.location.pathname).toBe('/library/games/game')
})

test('the in-app emulator plays the game in the window', async () => {
  const { core } = await pageOpen([file('a')], {
    apiExpressServer: {
      start: () => Promise.reject(new Error('listen EADDRINUSE')),
      serverStatusGet: () => ({ status: 'error', message: 'Port 4444 is already in use.' }),
    },
    apiVantor: { userEmulatorsGet: () => emulators('web') },
  })
  await playPress()
  await screen.findByText(/Port 4444 is already in use/)
  expect(core.callsOf('apiJobQueue', 'launchChainAdd')).toEqual([])
})

test('a game outside the library shows what it is, and nothing to play', async () => {
  await pageOpen([], { apiVantor: { userGameGet: () => ({ statusCode: 404, message: 'Not found' }) } })
  const button = await screen.findByRole('button', { name: 'No game file found' })
  expect((button as HTMLButtonElement).disabled).toBe(true)
  const facts = [...document.querySelectorAll('dl > div')].map(({ textContent }) => textContent)
  expect(facts).toEqual(['DevelopersAce Works', 'Publishers—', 'GenreAction · Puzzle', 'CollectionsCastles'])
})

test('a game that could not be loaded is asked for again', async () => {
  const { core } = await pageOpen([file('a')], { apiVantor: { gameGet: () => SERVICE_FAILURE_FALLBACK } })
  await screen.findByText('This game cannot be shown.')
  core.answersAdd({ apiVantor: { gameGet: () => game } })
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByRole('heading', { name: 'Castle Quest' })
})

test.each([
  ['  TOSE CO., LTD.  ', 'Tose Co Ltd'],
  ["rock'n  ROLL-works", "Rock'n Roll Works"],
  ['ÉDITIONS 3DO', 'Éditions 3do'],
])('the name %j reads %j', (name, shown) => {
  expect(displayNameCase(name)).toBe(shown)
})
