// What stands around the game on its page: its neighbours, soundtrack and related games.
import { act, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Album, Game, Job, Track, UserFile, UserGame } from '../../common/records'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { useJobQueueStore } from '../state/jobs/JobQueueStore'
import type { IpcAnswers } from '../testing/ipcStandIn'
import { programOpen } from '../testing/programOpen'

/**
 * The service refuses by answering with a status code, not by rejecting the call, so the page has
 * to recognise this shape itself.
 */
const refusal = { statusCode: 500, message: 'Out of order' }
const gameCreate = (id: string, systemCode = 'SNES') =>
  ({ id, title: `Game ${id}`, systemCode, description: 'A story.', assets: [] }) as unknown as Game
const albums = [
  {
    id: 'album',
    title: 'Songs',
    tracks: ['one', 'two'].map((id) => ({ id, title: id, duration: 60, file: `https://music.example/${id}` }) as Track),
  },
] as Album[]

/**
 * Opens the program on the page of game 'a'. The answers of a test are spread last and replace the
 * defaults of the same name; `search` is added to the address and `stored` to the saved values.
 */
const pageOpen = (vantor: IpcAnswers['apiVantor'] = {}, search = '', stored: Record<string, unknown> = {}) =>
  programOpen({
    path: `/library/games/game?id=a&code=SNES${search}`,
    stored: { TOKEN: 'good', ...stored },
    answers: {
      apiBase: { eventCreate: () => ({}) as never },
      apiVantor: {
        accountAchievementsEvaluate: () => ({}) as never,
        albumTrackRatingGet: () => ({ rating: null }),
        gameGet: (id) => gameCreate(id),
        // By default the player has the game but no files of it.
        userGameGet: (id) =>
          ({ id: `mine ${id}`, gameId: id, systemCode: 'SNES', userFiles: [] }) as unknown as UserGame,
        ...vantor,
      },
    },
  })
const press = async (name: string | RegExp) => userEvent.click(await screen.findByRole('button', { name }))

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The stores outlive a single test, so they are put back whole; `true` replaces the state
  // instead of merging into it.
  useGameDetailsStore.setState(useGameDetailsStore.getInitialState(), true)
  useJobQueueStore.setState(useJobQueueStore.getInitialState(), true)
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('the neighbours are those of the list as the player has filtered it', async () => {
  // 'all', the empty genre and the rating of 0 limit nothing and must not reach the service. What
  // remains is the cheats filter, and 'rating_desc' split into a field and a direction.
  const filters = { cheats: 'with', retroAchievements: 'all', genre: '', ratingMin: 0, sortBy: 'rating_desc' }
  const { core } = await pageOpen({ userGameNextGet: () => 'b' }, '', { FILTERS_SYSTEM_SNES: filters })
  await press('Next game')
  await screen.findByRole('heading', { name: 'Game b' })
  expect(window.location.search).toBe('?id=b&code=SNES')
  expect(core.callsOf('apiVantor', 'userGameNextGet')[0]).toEqual([
    'a',
    { systemCode: 'SNES', hasCheats: true, sortBy: 'rating', sortDirection: 'DESC' },
  ])
  expect(screen.getByRole('button', { name: 'Previous game' }).matches(':disabled')).toBe(true)
})

test('whoever turns back before the next game has come can step on again', async () => {
  await pageOpen({
    userGameNextGet: () => 'b',
    // The promise for 'b' never settles, which keeps the step unfinished for the whole test.
    gameGet: (id) => (id === 'b' ? new Promise<Game>(() => {}) : gameCreate(id)),
  })
  await press('Next game')
  await waitFor(() => expect(window.location.search).toBe('?id=b&code=SNES'))
  act(() => window.history.back())
  await waitFor(() => expect(window.location.search).toBe('?id=a&code=SNES'))
  // The button must not stay locked by the step that was left behind.
  await waitFor(() => expect(screen.getByRole('button', { name: 'Next game' }).matches(':disabled')).toBe(false))
})

test('in a collection the next game may belong to another system', async () => {
  // The two games differ in system, SNES and PCE, so the address shows whether the code is taken
  // from the next game or kept from the current one.
  const entries = [gameCreate('a'), gameCreate('b', 'PCE')].map((game) => ({ id: game.id, gameId: game.id, game }))
  await pageOpen(
    { userCollectionGet: () => ({ id: 'mine', name: 'Mine', collectionGames: entries }) as never },
    '&collectionId=mine&collectionScope=user',
  )
  await press('Next game')
  await screen.findByRole('heading', { name: 'Game b' })
  // The collection stays in the address and its anchor moves along to 'b'.
  expect(window.location.search).toBe('?id=b&code=PCE&collectionId=mine&collectionScope=user&collectionAnchorId=b')
})

test('a soundtrack goes into the queue of the music player, which the title bar counts', async () => {
  await pageOpen({ gameAlbumsGet: () => albums })
  await press(/^Soundtrack/)
  // Adds both tracks of the album, after which the button has nothing more to add and is disabled.
  await press('Add all tracks of the album to the queue')
  expect(screen.getByRole('button', { name: 'Add all tracks of the album to the queue' }).matches(':disabled')).toBe(
    true,
  )
  const bar = screen.getByRole('region', { name: 'Music player' })
  // The query throws when the text is absent, so it is a check by itself: the first track is in
  // the player.
  within(bar).getByText('one')
  expect(screen.getByRole('button', { name: 'Music player, 2 queued' }).textContent).toBe('2')
  await press('Show Playlist')
  // 'one' is the track in the player, so removing it has to bring up 'two' and not leave the
  // player empty.
  await press('Remove one')
  within(bar).getByText('two')
  await press('Clear playlist')
  within(bar).getByText('No track selected')
})

test('Escape turns the card back to its front, wherever the focus is', async () => {
  await pageOpen({ gameAlbumsGet: () => albums })
  await press(/^Soundtrack/)
  const card = document.querySelector<HTMLElement>('.game-flip-card')!
  expect(card.dataset.turned).toBe('true')
  // Without a focused element the key goes to the body, so a listener on the card alone would miss
  // it.
  act(() => (document.activeElement as HTMLElement).blur())
  await userEvent.keyboard('{Escape}')
  expect(card.dataset.turned).toBeUndefined()
  // The tile can be pressed again.
  await waitFor(() => expect(card.querySelector('[inert]')).toBeNull())
})

test('a game whose last file is matched to another one hands over to the page of that one', async () => {
  // The only file of game 'a'. Once it is matched to 'b', nothing of the player's is left in 'a'.
  const file = { id: 'file', gameId: 'a', title: 'Game', path: '/game.sfc', systemCode: 'SNES' } as UserFile
  const { core } = await pageOpen({
    userGameGet: (id) =>
      ({ id: `mine ${id}`, gameId: id, systemCode: 'SNES', userFiles: [file] }) as unknown as UserGame,
    gameResearchDescriptionGet: () => ({ research: null }),
    gamesCatalogGet: () => [],
    matchesFindGamesByQuery: () =>
      ({ results: [{ matches: [{ targetId: 'b', targetTitle: 'Right one', score: 90, targetData: {} }] }] }) as never,
    // The service confirms the move by returning the file with the id of its new game.
    userFileUpdate: () => ({ ...file, gameId: 'b' }),
    userGameEnsure: () => ({}) as never,
  })
  await press(/^Game settings/)
  await press('Catalog match')
  // Changed only now, because the page and its settings had to open with the file still in 'a'.
  // From here on 'a' answers 404, which is what tells the dialog that the game is gone.
  core.answersAdd({
    apiVantor: {
      userGameGet: (id) =>
        id === 'a'
          ? { statusCode: 404, message: 'Not found' }
          : ({ id: 'mine b', gameId: 'b', systemCode: 'SNES', userFiles: [file] } as unknown as UserGame),
    },
  })
  await press(/^Right one/)
  await screen.findByRole('heading', { name: 'Game b' })
  expect(window.location.search).toBe('?id=b&code=SNES')
  // The dialog belongs to the game that was left and must not remain open over the new page.
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('albums that cannot be loaded are not taken for none, and can be asked for again', async () => {
  // The failure has its own text and a button to try again, so it cannot be mistaken for a game
  // without a soundtrack.
  const { core } = await pageOpen({ gameAlbumsGet: () => refusal as never })
  await press(/^Soundtrack/)
  await screen.findByText('The soundtrack could not be loaded.')
  // Replaces the refusal, so that the second attempt gets the two tracks counted below.
  core.answersAdd({ apiVantor: { gameAlbumsGet: () => albums } })
  await press('Try again')
  await screen.findByText('Tracks · 2')
})

test('a missing soundtrack is asked for by the address of an album', async () => {
  const { core } = await pageOpen({
    // Null means that no request exists yet, so the form starts with 'Submit request'.
    gameAlbumRequestGet: () => null,
    gameAlbumRequestCreate: () => refusal as never,
  })
  await press(/^Soundtrack/)
  const field = await screen.findByLabelText('Album link')
  await userEvent.type(field, 'ftp://x')
  await press('Submit request')
  await screen.findByText('Please enter a valid http or https URL.')
  // The form itself turns the ftp address down, before any call is made.
  expect(core.callsOf('apiVantor', 'gameAlbumRequestCreate')).toEqual([])

  await userEvent.clear(field)
  // The blanks on both sides are deliberate: the call checked at the end must carry the address
  // without them.
  await userEvent.type(field, ' https://music.example/album ')
  await press('Submit request')
  await screen.findByText('Could not submit soundtrack request. Please try again.')
  // The address is not typed again, so the next press also proves that the field kept it after the
  // refusal.
  core.answersAdd({ apiVantor: { gameAlbumRequestCreate: (_, { url }) => ({ url, status: 'PENDING' }) } })
  await press('Submit request')
  await screen.findByRole('button', { name: 'Update request' })
  expect(core.callsOf('apiVantor', 'gameAlbumRequestCreate').at(-1)).toEqual([
    'a',
    { url: 'https://music.example/album' },
  ])
})

test('related games are found by a job, once for each game', async () => {
  // Starts with a failure, so that the offer to generate is reached only after a second attempt
  // that finds an empty list.
  const { core } = await pageOpen({ userGamesRelatedGet: () => refusal as never })
  await screen.findByText('The related games could not be loaded.')
  core.answersAdd({
    apiVantor: { userGamesRelatedGet: () => [] },
    apiJobQueue: { jobAdd: () => 'GAME_RELATED_GENERATE_a' },
  })
  await press('Try again')
  await press('Generate related games')
  expect(core.callsOf('apiJobQueue', 'jobAdd')).toEqual([
    [{ type: 'GAME_RELATED_GENERATE', options: { gameId: 'a', gameTitle: 'Game a' } }],
  ])
  // The id is the one that `jobAdd` returned, which ties the queue's job to this game.
  const job = { id: 'GAME_RELATED_GENERATE_a', type: 'GAME_RELATED_GENERATE', status: 'PENDING' } as Job
  // The answers are in place before the event is sent, so that whatever is read in response
  // already finds the waiting job.
  core.answersAdd({
    apiJobQueue: { queueInfo: () => ({ isRunning: true, numJobs: 1, jobs: [job] }) },
    apiVantor: { userGamesRelatedGet: () => [gameCreate('b')] },
  })
  await act(async () => core.emit('jobAdded', job.id, null))
  await screen.findByText('Waiting in queue')
  // Completion is written straight into the job store. The button for 'b' can appear only if the
  // related games are then asked for again, as the earlier answer was empty.
  await act(async () => useJobQueueStore.setState({ finishedJobs: { [job.id]: { ...job, status: 'COMPLETED' } } }))
  await press('Game b')
  await waitFor(() => expect(window.location.search).toBe('?id=b&code=SNES'))
})
