import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { PlayJamHub, PlayJamHubGame, RaEventAchievement, RaEventGroup } from '../../../common/records'
import { dailyEventBadges } from '../../state/achievements/eventGroups'
import { activeEventsLoader, playJamInvalidate, playJamLoader } from '../../state/achievements/raEvents'
import { type IpcAnswers, ipcStandIn } from '../../testing/ipcStandIn'
import { EventBadgesPanel } from './EventBadgesPanel'
import { EventSection } from './eventSections'
import { HappeningNowSection } from './HappeningNowSection'
import { PlayJamPage } from './PlayJamPage'

const achievement = (changes: Partial<RaEventAchievement> = {}) =>
  ({ entryId: 'e', title: 'Deed', gameTitle: 'Pong', points: 5, userFileCount: 0, ...changes }) as RaEventAchievement
const group = (slug: string, ...achievements: RaEventAchievement[]) => ({ slug, achievements }) as RaEventGroup
const jamGame = (raGameId: number) => ({ raGameId, title: `Jam ${raGameId}`, numAwarded: 0 }) as PlayJamHubGame
const hub = (count: number) =>
  ({ games: Array.from({ length: count }, (_, at) => jamGame(at)), hub: {}, hasRaCredentials: true }) as PlayJamHub
const down = () => ({ statusCode: 500, message: 'Down' })

function screenOpen(content: React.ReactNode, apiVantor: IpcAnswers['apiVantor']) {
  const core = ipcStandIn({ apiVantor })
  render(<MemoryRouter>{content}</MemoryRouter>)
  return core
}

beforeEach(() => {
  playJamLoader.clear()
  activeEventsLoader.clear()
})

test('each kind of event has its section, and a game without files offers no "Play"', async () => {
  const groups = [
    group('aotw-1', achievement({ title: 'Other' })),
    group('vantor-daily-5', achievement({ appGameId: 'g', systemCode: 'NES', userFileCount: 1 })),
  ]
  screenOpen(<PlayJamPage />, {
    raActiveEventsGet: () => ({ groups, hasRaCredentials: false }),
    raWeeklyHubGet: () => ({ ...hub(2), hasRaCredentials: false }),
  })
  const daily = await screen.findByRole('region', { name: 'Daily Vantor Achievements' })
  within(daily).getByRole('button', { name: 'Play' })
  const other = screen.getByRole('region', { name: 'Other Achievements' })
  expect(within(other).queryByRole('button', { name: 'Play' })).toBeNull()
  within(other).getByText(/to see unlock status/)
  expect(screen.queryByRole('region', { name: 'Weekly Vantor Achievements' })).toBeNull()
  await screen.findByRole('button', { name: 'View Jam 1' })
})

test.each([
  ['fail', down],
  ['are missing in the answer', () => null],
  ['are a page of text', () => '<html>Sign in to the hotel</html>'],
])('when only the events %s, the page says so beside the games, and can ask again', async (_what, answer) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const core = screenOpen(<PlayJamPage />, { raActiveEventsGet: answer as typeof down, raWeeklyHubGet: () => hub(1) })
  await screen.findByText('Failed to load active event achievements.')
  await screen.findByRole('button', { name: 'View Jam 0' })
  core.answersAdd({
    apiVantor: { raActiveEventsGet: () => ({ groups: [group('aotw-1', achievement())], hasRaCredentials: true }) },
  })
  fireEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByRole('region', { name: 'Other Achievements' })
  expect(screen.queryByText('Failed to load active event achievements.')).toBeNull()
})

test('the dashboard shows one row of jam games, and nothing where nothing is going on', async () => {
  screenOpen(<HappeningNowSection />, {
    raActiveEventsGet: () => ({ groups: [], hasRaCredentials: true }),
    raWeeklyHubGet: () => hub(9),
  })
  expect(await screen.findAllByRole('button', { name: /^View Jam/ })).toHaveLength(7)
  playJamLoader.valueSet(undefined, hub(0))
  await vi.waitFor(() => expect(screen.queryByText('Happening Now')).toBeNull())
})

test('when the day has ended, the events of the next one come by themselves, also from a clock that is late', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T23:59:50Z'), shouldAdvanceTime: true })
  const daily = (title: string, expiresAt: string) => ({
    groups: [group('vantor-daily-5', achievement({ title, expiresAt }))],
    hasRaCredentials: true,
  })
  const screens = [<EventSection key="section" id="daily" />, <EventBadgesPanel key="badges" />]
  const core = screenOpen(screens, { raActiveEventsGet: () => daily('Of Sunday', '2026-03-02 00:00:00') })
  const asked = () => core.callsOf('apiVantor', 'raActiveEventsGet').length
  await screen.findByText('Of Sunday')
  const before = asked()
  await act(() => vi.advanceTimersByTimeAsync(15_000))
  screen.getByText('Daily expired')
  expect(asked()).toBe(before + 1)
  core.answersAdd({ apiVantor: { raActiveEventsGet: () => daily('Of Monday', '2026-03-03 00:00:00') } })
  await act(() => vi.advanceTimersByTimeAsync(60_000))
  screen.getByText('Of Monday')
  await act(() => vi.advanceTimersByTimeAsync(600_000))
  expect(asked()).toBe(before + 2)
  vi.useRealTimers()
})

test('after a game the service reads the new unlocks once, before hub and events are asked for', async () => {
  const order: string[] = []
  const answer = (name: string, value: unknown) => () => {
    order.push(name)
    return value as never
  }
  ipcStandIn({
    apiVantor: {
      raSyncUserAchievements: answer('sync', {}),
      raWeeklyHubGet: answer('hub', hub(0)),
      raActiveEventsGet: answer('events', { groups: [] }),
    },
  })
  playJamInvalidate()
  await Promise.all([activeEventsLoader.load(), playJamLoader.load()])
  expect(order.toSorted()).toEqual(['events', 'hub', 'sync'])
  expect(order[0]).toBe('sync')
})

test('a badge stands for the first achievement of its group', () => {
  const first = achievement({ unlocked: true, eventBadgeUnlockedUrl: ' a.png ' })
  const groups = [group('vantor-daily'), group('vantor-daily-5', first, achievement()), group('vantor-weekly-2')]
  expect(dailyEventBadges(groups)).toEqual([
    { id: 'vantor-daily-5', label: 'Vantor Daily 5pt', shortLabel: '5pt', unlocked: true, imageUrl: 'a.png' },
  ])
})
