import { screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserGamesQuery } from '../../../common/channel'
import type { Job, JobQueueInfo, UserGame } from '../../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../../common/serviceAnswer'
import { useSystemFiltersStore } from '../../state/games/SystemFiltersStore'
import { useJobQueueStore } from '../../state/jobs/JobQueueStore'
import type { IpcAnswers } from '../../testing/ipcStandIn'
import { programOpen } from '../../testing/programOpen'

beforeEach(() => {
  // The stores outlive a test's render, so filters or jobs of one test would reach the next. The
  // second argument replaces the state as a whole, where a merge would keep keys that were added
  // later.
  useSystemFiltersStore.setState(useSystemFiltersStore.getInitialState(), true)
  useJobQueueStore.setState(useJobQueueStore.getInitialState(), true)
})

const TITLES = ['Arrow', 'Bee', 'Bridge']

/**
 * The id equals the title, so an answer can rebuild a game from its id alone. The outer title is
 * null, which makes the program fall back on the title inside game.
 */
const gameOf = (title: string) =>
  ({
    id: title,
    gameId: title,
    systemCode: 'PC',
    title: null,
    game: { title, systemCode: 'PC' },
  }) as unknown as UserGame

/**
 * Narrows the list by letter as a service would: 'B' gives Bee and Bridge with a total of 2, while
 * the empty string, with which each title starts, gives all three.
 */
function gamesGet({ startingLetter = '' }: UserGamesQuery = {}) {
  const data = TITLES.filter((title) => title.startsWith(startingLetter)).map(gameOf)
  return { data, total: data.length }
}

/** The page of the PC's games, which need no emulator. */
async function pageOpen(answers: IpcAnswers['apiVantor'] = {}, jobs: Partial<Job>[] = []) {
  const systems = [{ code: 'PC', title: 'PC', validExtensions: [] }]
  // The stored letter 'B' hides Arrow from the start, so a test that needs all the titles has to
  // press 'All' first.
  return programOpen({
    path: '/library/systems/system?code=PC',
    stored: { TOKEN: 'good', FILTERS_SYSTEM_PC: { startingLetter: 'B' } },
    answers: {
      apiJobQueue: {
        // Both job answers share the caller's array: jobAdd pushes into it and queueInfo reads it
        // anew at each call, so a test can also change the queue from outside.
        queueInfo: () => ({ isRunning: false, numJobs: jobs.length, jobs }) as JobQueueInfo,
        jobAdd: ({ type, systemCode, options }) => {
          jobs.push({ type, systemCode, options })
          return type
        },
      },
      apiVantor: {
        systemsGet: () => ({ systems, systemsGrouped: {} }) as never,
        userGamesGet: gamesGet,
        userCollectionsGet: () => ({ data: [], total: 0 }),
        userStatsGenresBySystemGet: () => ({ PC: [{ slug: 'racing', name: 'Racing' }] }),
        gameFavoriteGet: () => ({ isFavorite: false }),
        ...answers,
      },
    },
  })
}

const titlesShown = () => [...document.querySelectorAll('.cover-title')].map(({ textContent }) => textContent)
const titlesAre = (...titles: string[]) => waitFor(() => expect(titlesShown()).toEqual(titles))
const button = (name: string | RegExp) => screen.getByRole('button', { name })

test('a filter adds to those that were set earlier, and each can be taken back', async () => {
  const { core, stored } = await pageOpen()
  await titlesAre('Bee', 'Bridge')
  await userEvent.click(button('Filters'))
  await userEvent.click(button('Rating: All ratings'))
  await userEvent.click(button('8+'))
  expect(screen.queryByText('Browse filters')).toBeNull()
  // Earlier calls carry earlier filters, so only the last one counts. The letter 'B' beside the
  // rating of 8 shows that the new filter was added to the stored one.
  await waitFor(() =>
    expect(core.callsOf('apiVantor', 'userGamesGet').at(-1)).toEqual([
      expect.objectContaining({ startingLetter: 'B', ratingMin: 8, sortBy: 'title', sortDirection: 'ASC', page: 1 }),
    ]),
  )
  await userEvent.click(button('Remove rating filter'))
  await userEvent.click(button('All'))
  await titlesAre(...TITLES)
  await waitFor(() => expect(stored.FILTERS_SYSTEM_PC).toMatchObject({ startingLetter: '', ratingMin: 0 }))
})

test('a game leaves the page when the service has unmatched it, also when only the answer was lost', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { core } = await pageOpen({
    userGameGet: (gameId) => ({ ...gameOf(gameId), userFiles: [{ id: 'file' }] }) as never,
    userFileUpdate: () => ({ statusCode: 500, message: 'The file is locked' }),
  })
  await userEvent.click(await screen.findByRole('button', { name: 'All' }))
  await titlesAre(...TITLES)
  // Cells count from zero: with Arrow in 0, Bee is in 1.
  await userEvent.click(within(document.querySelector<HTMLElement>('[data-cell="1"]')!).getByTitle('Actions'))
  await userEvent.click(button('Unmatch from catalog'))
  expect(screen.getByText(/This will unlink "Bee" from the catalog/)).toBeTruthy()
  await userEvent.click(button('Unmatch'))
  // The update fails while userGameGet still finds the game, so the dialog reports the error and
  // stays open for the second press below.
  expect(await screen.findByText('The file is locked')).toBeTruthy()
  expect(titlesShown()).toEqual(TITLES)

  core.answersAdd({
    apiVantor: {
      userFileUpdate: () => {
        // The game must still be found while its files are read, so the 404 takes over only once
        // the update has been called. That plays a service which did the work but whose answer was
        // lost.
        core.answersAdd({ apiVantor: { userGameGet: () => ({ statusCode: 404, message: 'Not found' }) } })
        return SERVICE_FAILURE_FALLBACK
      },
      userGamesGet: () => ({ data: [gameOf('Arrow'), gameOf('Bridge')], total: 2 }),
    },
  })
  await userEvent.click(button('Unmatch'))
  await titlesAre('Arrow', 'Bridge')
  expect(await screen.findByText('Unmatched from catalog')).toBeTruthy()
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a system is scanned and matched once, however often the player asks, and its new games appear', async () => {
  const jobs: Partial<Job>[] = []
  const { core } = await pageOpen({ userGamesGet: () => ({ data: [], total: 0 }) }, jobs)
  expect(await screen.findByText('None of your games passes these filters.')).toBeTruthy()
  // The second round asks while the jobs of the first are still queued. The exact list of calls
  // below, one scan and then one match, shows that it adds nothing.
  for (let time = 0; time < 2; time++) {
    await userEvent.click(button('Actions for PC'))
    await userEvent.click(button('Scan non-Steam games'))
    core.emit('jobAdded', 'id', 'PC')
  }
  expect(core.callsOf('apiJobQueue', 'jobAdd')).toEqual(
    ['SYSTEM_GAMES_SCAN', 'SYSTEM_GAMES_MATCH'].map((type) => [
      { type, systemCode: 'PC', options: { pcScanMode: 'folders' } },
    ]),
  )
  expect(await screen.findByText('PC scan in progress')).toBeTruthy()
  // The queue and the new games have to be in place before the event: the page fetches again when
  // it sees the system's jobs gone.
  jobs.length = 0
  core.answersAdd({ apiVantor: { userGamesGet: gamesGet } })
  core.emit('jobCompleted', { id: 'id', type: 'SYSTEM_GAMES_MATCH' } as Job)
  await titlesAre('Bee', 'Bridge')
})
