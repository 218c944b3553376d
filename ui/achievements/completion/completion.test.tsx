import { fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { RaCompletionEntry } from '../../../common/records'
import { accountStoresClear } from '../../state/account/accountStores'
import { answerLater } from '../../testing/answerLater'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { RaAchievementsTab } from './RaAchievementsTab'
import { raCompletionSort } from './useTrackedGames'

/**
 * The changes are spread last and so win over the defaults. Without changes the games have no
 * unlock date, which leaves their order to the title.
 */
const game = (gameId: number, changes: Partial<RaCompletionEntry> = {}): RaCompletionEntry => ({
  gameId,
  title: `Game ${gameId}`,
  imageIcon: '/1.png',
  consoleName: 'NES, Famicom',
  numAwarded: 1,
  numAwardedHardcore: 0,
  maxPossible: 4,
  pointsEarned: 5,
  highestAwardKind: null,
  mostRecentAwardedDate: null,
  ...changes,
})

/**
 * The answers of a test are spread after the defaults and replace them by name. The router is
 * needed because the tab contains links and navigates.
 */
const tabOpen = (apiVantor: IpcAnswers['apiVantor']) => {
  const core = ipcStandIn({
    apiVantor: {
      // By default the sync reports missing credentials, so no refresh follows unless a test
      // answers otherwise.
      raSyncUserAchievements: () => ({ noCredentials: true }),
      raWeeklyHubGet: () => ({ games: [] }) as never,
      ...apiVantor,
    },
  })
  render(
    <MemoryRouter>
      <RaAchievementsTab />
    </MemoryRouter>,
  )
  return core
}

// The loaders are shared by all tests here, so what one test loaded must not be left for the next.
beforeEach(() => accountStoresClear())

test('the latest unlock comes first, then the title decides', () => {
  // The undated 'b' is given before the undated 'A', so the expected order cannot come from
  // leaving equal dates as they were.
  const day = (mostRecentAwardedDate: string | null, title: string) => ({ mostRecentAwardedDate, title })
  const games = [day(null, 'b'), day('2026-01-01', 'x'), day(null, 'A'), day('2026-02-01', 'y')]
  expect(raCompletionSort(games).map(({ title }) => title)).toEqual(['y', 'x', 'A', 'b'])
})

test('without a user name there is only the way to the credentials', async () => {
  tabOpen({ raUserCompletionProgress: () => ({ noCredentials: true }) })
  await screen.findByRole('link', { name: 'Credentials' })
  // The prompt takes the place of the whole tab, so the view switch is not drawn either.
  expect(screen.queryByRole('tab')).toBeNull()
})

test('after the sync all loaded pages are read anew, and each game stands once', async () => {
  // The service has 201 games; the sync brings the last one to the front.
  let ids = Array.from({ length: 201 }, (_, at) => at + 1)
  // The sync stays open until resolve is called, which lets both pages load before it ends.
  const synced = answerLater<object>()
  const core = tabOpen({
    raSyncUserAchievements: synced.answer as never,
    // Reads ids at the time of the call, so the new list below takes effect with the next load.
    raUserCompletionProgress: (offset = 0, count = 0) => ({
      results: ids.slice(offset, offset + count).map((id) => game(id)),
      total: ids.length,
    }),
  })
  fireEvent.click(await screen.findByRole('tab', { name: 'Cards' }))
  // The first page brings 200 of 201 games. The second adds the last one, and as 201 < 201 is
  // false, the button goes.
  await screen.findByText('200 results')
  fireEvent.click(screen.getByRole('button', { name: 'Load more' }))
  await screen.findByText('201 results')
  expect(screen.queryByRole('button', { name: 'Load more' })).toBeNull()
  // With 202 in front everything moves by one, and Game 200 passes from the end of the first page
  // to the start of the second. Reading the second page alone anew would show that game twice.
  ids = [202, ...ids]
  synced.resolve({})
  await screen.findByText('202 results')
  expect(screen.getAllByText('Game 200')).toHaveLength(1)
  // The one call is the forced load that follows the sync.
  expect(core.callsOf('apiVantor', 'raWeeklyHubGet')).toHaveLength(1)
})

test('a card shows the badges of its game, and a list that failed can be asked for again', async () => {
  // The failure below is intended and gets logged, so the console is kept quiet.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const badge = (id: number, dateEarned: string | null, dateEarnedHardcore: string | null = null) => ({
    id,
    title: `Deed ${id}`,
    description: '',
    points: 5,
    badgeName: `${id}`,
    dateEarned,
    dateEarnedHardcore,
  })
  const core = tabOpen({
    raUserCompletionProgress: () => ({ results: [game(1), game(2)], total: 2 }),
    raUserGameAchievementGrid: () => ({ statusCode: 500, message: 'Down' }),
    // The lookup finds no linked game, so a press on the title leads nowhere.
    raGameLookup: () => ({ pendingHydration: false, raGame: null, achievements: [] }),
  })
  fireEvent.click(await screen.findByRole('tab', { name: 'Cards' }))
  const [card] = await screen.findAllByRole('article')
  // The console name came as "NES, Famicom".
  within(card!).getByText('NES / Famicom')
  fireEvent.click(within(card!).getByRole('button', { name: 'Achievements of Game 1' }))
  await screen.findByText(/Could not load achievement list/)
  // The first badge has both dates, the second just the normal one, the third none. That makes two
  // earned, one locked and a single HC mark.
  const achievements = [badge(1, '2026-03-05', '2026-03-05'), badge(2, '2026-03-01'), badge(3, null)]
  core.answersAdd({
    apiVantor: {
      // Hands out the same array on each call, so replacing an entry further down changes the next
      // answer.
      raUserGameAchievementGrid: () => ({
        achievements,
        numAchievements: 3,
        numAwardedToUser: 2,
        numAwardedToUserHardcore: 1,
      }),
    },
  })
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  const earned = await screen.findByRole('region', { name: 'Earned · 2' })
  expect(within(earned).getAllByText('HC')).toHaveLength(1)
  expect(within(screen.getByRole('region', { name: 'Locked · 1' })).getByTitle('Deed 3 (5 pts) — locked')).toBeTruthy()
  // Opened again, it shows what was earned meanwhile.
  achievements[2] = badge(3, '2026-03-06')
  // Closing unmounts the badges and opening mounts them again, which is what fetches the changed
  // list.
  for (const _ of ['close', 'open'])
    fireEvent.click(within(card!).getByRole('button', { name: 'Achievements of Game 1' }))
  await screen.findByRole('region', { name: 'Earned · 3' })

  // A game that is not linked has no page, and is looked up once.
  for (const _ of [1, 2]) {
    // Both rounds expect one call in total, so the second press has to make do with the lookup
    // already held.
    fireEvent.click(within(card!).getByRole('button', { name: 'Game 1' }))
    await waitFor(() => expect(core.callsOf('apiVantor', 'raGameLookup')).toHaveLength(1))
  }
})
