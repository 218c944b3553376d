import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Album, Game, GameCheat, UserFile, UserGame } from '../../../common/records'
import { type IpcStandIn, ipcStandIn } from '../../testing/ipcStandIn'
import { accountStoresClear } from '../account/accountStores'
import { useGameDetailsStore } from './GameDetailsStore'

let core: IpcStandIn
const store = () => useGameDetailsStore.getState()
const game = (id: string) => ({ id, systemCode: 'NES' }) as Game
const userGame = (gameId: string, title = 'Mine') => ({ id: `user ${gameId}`, gameId, title }) as UserGame
const refusal = { statusCode: 500, message: 'Out of order' }

beforeEach(() => {
  useGameDetailsStore.setState(useGameDetailsStore.getInitialState(), true)
  core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      gameGet: game,
      userGameGet: (id) => userGame(id),
      gameCheatForLaunchGet: () => [],
      userEmulatorsGet: () => ({ installCatalog: { emulators: [], availableEmulators: [] } }) as never,
    },
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('the last game stays shown until the next one arrives, and its late answers are dropped', async () => {
  const answers: Record<string, () => void> = {}
  core.answersAdd({
    apiVantor: { gameGet: (id) => new Promise<Game>((resolve) => (answers[id] = () => resolve(game(id)))) },
  })
  const first = store().fetchGameData('a')
  expect(store().isLoading).toBe(true)
  await vi.waitFor(() => answers.a!())
  await first
  const second = store().fetchGameData('b')
  const third = store().fetchGameData('c')
  expect(store()).toMatchObject({ game: { id: 'a' }, isLoading: false })
  await vi.waitFor(() => answers.c!())
  await third
  answers.b!()
  await second
  expect(store()).toMatchObject({ currentGameId: 'c', game: { id: 'c' }, userGame: { gameId: 'c' } })
  await store().fetchGameData('c')
  expect(core.callsOf('apiVantor', 'gameGet')).toHaveLength(3)
})

test('the last game does not stand for the next one when that is slow', async () => {
  await store().fetchGameData('a')
  vi.useFakeTimers()
  let answer = () => {}
  core.answersAdd({ apiVantor: { gameGet: () => new Promise((resolve) => (answer = () => resolve(game('b')))) } })
  const load = store().fetchGameData('b')
  await vi.advanceTimersByTimeAsync(2000)
  expect(store()).toMatchObject({ game: null, userGame: null, isLoading: true })
  answer()
  await load
  expect(store()).toMatchObject({ game: { id: 'b' }, isLoading: false })
})

test('the game of the last page is there at once, and stays while the service is away', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await store().fetchGameData('a')
  store().clearGameDetails()
  expect(store().game).toBeNull()
  core.answersAdd({ apiVantor: { gameGet: () => refusal, userGameGet: () => refusal } })
  const load = store().fetchGameData('a')
  expect(store()).toMatchObject({ game: { id: 'a' }, userGame: { gameId: 'a' }, isLoading: false, isOutdated: true })
  await load
  expect(store()).toMatchObject({ game: { id: 'a' }, userGame: { gameId: 'a' }, error: null, isOutdated: false })

  // A silent service holds up the start of the game for a moment only.
  store().clearGameDetails()
  vi.useFakeTimers()
  core.answersAdd({ apiVantor: { gameGet: () => new Promise<never>(() => {}) } })
  void store().fetchGameData('a')
  await vi.advanceTimersByTimeAsync(1000)
  expect(store()).toMatchObject({ game: { id: 'a' }, isOutdated: false })

  accountStoresClear()
  void store().fetchGameData('a')
  expect(store()).toMatchObject({ game: null, userGame: null, isLoading: true })
})

test('a game that is asked for anew no longer waits for the first answer, nor fails with it', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  let firstRefuse = () => {}
  core.answersAdd({
    apiVantor: { gameGet: () => new Promise((resolve) => (firstRefuse = () => resolve(refusal))) },
  })
  const first = store().fetchGameData('a')
  await vi.waitFor(() => expect(core.callsOf('apiVantor', 'gameGet')).toHaveLength(1))
  core.answersAdd({ apiVantor: { gameGet: game } })
  await store().fetchGameData('a', { force: true })
  firstRefuse()
  await first
  expect(store()).toMatchObject({ game: { id: 'a' }, error: null, isLoading: false })
})

test('cheats are counted without patches', async () => {
  core.answersAdd({
    apiVantor: {
      gameCheatForLaunchGet: () =>
        [{ kind: 'CHEAT', cheatCount: 3 }, { kind: 'PATCH', cheatCount: 5 }, { kind: 'CHEAT' }] as GameCheat[],
    },
  })
  await store().fetchGameData('a')
  await vi.waitFor(() => expect(store().cheatCount).toBe(3))
})

test('a refused answer is never taken for the game or its albums', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await store().fetchGameData('a')
  core.answersAdd({ apiVantor: { gameGet: () => refusal, gameAlbumsGet: () => refusal as unknown as Album[] } })
  await store().fetchGameData('b')
  await store().fetchGameAlbums('b')
  expect(store()).toMatchObject({ game: null, userGame: null, isLoading: false, albums: [], isLoadingAlbums: false })
  expect(core.callsOf('apiLogger', 'logAdd')).toEqual([
    ['error', expect.stringMatching(/^\[fetchGameData\] gameId=b\nOut of order\n/)],
    ['error', expect.stringMatching(/^\[fetchGameAlbums\] gameId=b\nOut of order\n/)],
  ])
})

test('a game outside the library is shown without a game of the player', async () => {
  core.answersAdd({ apiVantor: { userGameGet: () => ({ statusCode: 404, message: 'Not found' }) } })
  await store().fetchGameData('a')
  expect(store()).toMatchObject({ game: { id: 'a' }, userGame: null })
})

test('a changed file shows at once, and a refused change rejects and reloads nothing', async () => {
  await store().fetchGameData('a')
  core.answersAdd({
    apiVantor: {
      userGameGet: (id) => userGame(id, 'Changed'),
      userFileUpdate: (id) => ({ id }) as UserFile,
    },
  })
  await store().userFileUpdate('file', { title: 'New' })
  expect(store().userGame?.title).toBe('Changed')
  expect(core.callsOf('apiVantor', 'userEmulatorsGet')).toHaveLength(1)

  core.answersAdd({ apiVantor: { userFileUpdate: () => refusal } })
  await expect(store().userFileUpdate('file', {})).rejects.toThrow('Out of order')
  await expect(store().userFilesUpdate([{ id: 'file' } as UserFile])).rejects.toThrow('Out of order')
  expect(core.callsOf('apiVantor', 'userGameGet')).toHaveLength(2)
})

test.each([
  { anchorGameId: 'b', currentGameId: 'b', neighbours: ['a', 'c'] },
  { anchorGameId: 'a', currentGameId: 'b', neighbours: [null, 'b'] },
  { anchorGameId: 'gone', currentGameId: 'c', neighbours: ['b', null] },
  { anchorGameId: 'gone', currentGameId: 'x', neighbours: ['service prev', 'service next'] },
])('around $anchorGameId, else $currentGameId, stand $neighbours', async (row) => {
  core.answersAdd({ apiVantor: { userGamePrevGet: () => 'service prev', userGameNextGet: () => 'service next' } })
  await store().fetchGameData(row.currentGameId)
  const orderedGames = ['a', 'b', 'c'].map((gameId) => ({ gameId, systemCode: 'NES' }))
  store().setCollectionNavContext({ type: 'collection', collectionId: 'one', orderedGames, anchorGameId: 'x' })
  store().setCollectionNavAnchor(row.anchorGameId)
  await store().fetchGameNavigation(row.currentGameId, {})
  expect([store().prevGameId, store().nextGameId]).toEqual(row.neighbours)
  expect(store().isLoadingNav).toBe(false)
})

test('the library is asked in the order of its list, and a slow look-up does not hold up the other side', async () => {
  await store().fetchGameData('a')
  vi.useFakeTimers()
  core.answersAdd({ apiVantor: { userGamePrevGet: () => new Promise<never>(() => {}), userGameNextGet: () => 'b' } })
  const navigation = store().fetchGameNavigation('a', { systemCode: 'NES', sortBy: 'rating_desc' })
  await vi.advanceTimersByTimeAsync(4999)
  expect(store().isLoadingNav).toBe(true)
  await vi.advanceTimersByTimeAsync(1)
  await navigation
  expect(store()).toMatchObject({ prevGameId: null, nextGameId: 'b', isLoadingNav: false })
  const query = { systemCode: 'NES', sortBy: 'rating', sortDirection: 'DESC' }
  expect(core.callsOf('apiVantor', 'userGameNextGet')).toEqual([['a', query]])
})

test('a change of account empties the page, and the next player gets none of the late answers', async () => {
  const answers: (() => void)[] = []
  core.answersAdd({
    apiVantor: {
      userGameGet: (id) =>
        new Promise<UserGame>((resolve) => {
          const player = answers.length === 0 ? 'first' : 'second'
          answers.push(() => resolve(userGame(id, `Of the ${player} player`)))
        }),
    },
  })
  const late = store().fetchGameData('a')
  await vi.waitFor(() => expect(answers).toHaveLength(1))
  accountStoresClear()
  const next = store().fetchGameData('a')
  await vi.waitFor(() => expect(answers).toHaveLength(2))
  answers[0]!()
  await late
  expect(store()).toMatchObject({ game: null, userGame: null, isLoading: true })
  answers[1]!()
  await next
  expect(store().userGame?.title).toBe('Of the second player')
})

test('the direction of a step is taken once', () => {
  store().setNavDirection('next')
  expect([store().takeNavDirection(), store().takeNavDirection()]).toEqual(['next', null])
})

test('neighbours are loaded ahead once the player stays, and asked for again only where that failed', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await store().fetchGameData('a')
  core.answersAdd({
    apiVantor: {
      userGamePrevGet: () => 'broken',
      userGameNextGet: () => 'b',
      gameGet: (id) => (id === 'broken' ? (refusal as unknown as Game) : game(id)),
    },
  })
  await store().fetchGameNavigation('a', {})
  const loads = () => core.callsOf('apiVantor', 'gameGet').flat()
  expect(loads()).toEqual(['a'])
  await vi.waitFor(() => expect(loads()).toEqual(['a', 'broken', 'b']))
  await store().fetchGameData('b')
  expect(store().game?.id).toBe('b')
  expect(loads()).toHaveLength(3)
  core.answersAdd({ apiVantor: { gameGet: game } })
  await store().fetchGameData('broken')
  expect(store().game?.id).toBe('broken')
})
