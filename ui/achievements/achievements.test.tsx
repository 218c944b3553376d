import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { MemoryRouter } from 'react-router'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Game, RaAchievementGrid, RaUserGameProgress } from '../../common/records'
import { SERVICE_FAILURE_FALLBACK } from '../../common/serviceAnswer'
import { accountStoresClear } from '../state/account/accountStores'
import { raUnlockMarkLocal } from '../state/achievements/RaGameProgressStore'
import {
  raBadgeUrl,
  raCompletionPercent,
  raImageUrl,
  raLastUnlockDate,
  raProgressStatusLabel,
  raShortDate,
  raUnlockDayText,
} from '../state/achievements/raProgress'
import { type IpcAnswers, ipcStandIn } from '../testing/ipcStandIn'
import { AchievementListPanel } from './AchievementListPanel'

/**
 * Points grow with the id, so the three achievements are worth 10, 20 and 30, and a sum shows
 * which of them were counted.
 */
const achievement = (id: number, dateEarned: string | null = null) => ({
  id,
  title: `Deed ${id}`,
  description: '',
  points: 10 * id,
  badgeName: '',
  dateEarned,
  dateEarnedHardcore: null,
})
const grid: RaAchievementGrid = {
  numAchievements: 3,
  numAwardedToUser: 1,
  numAwardedToUserHardcore: 0,
  achievements: [achievement(1, '2026-03-05T12:00:00Z'), achievement(2), achievement(3)],
}
/**
 * Agrees with the grid on the first unlock. A test that changes one of the two has to keep the
 * counts and the unlocks in step.
 */
const progress: RaUserGameProgress = {
  numAchievements: 3,
  numAwardedToUser: 1,
  numAwardedToUserHardcore: 0,
  unlocks: { 1: { earnedAt: '2026-03-05T12:00:00Z', earnedAtHardcore: null } },
}
/**
 * The cast lets the tests use a game with just the two fields given here.
 */
const game = { id: 'quest', idRa: 7 } as Game

const panelOpen = (answers: IpcAnswers['apiVantor'] = {}, gameShown = game) => {
  const core = ipcStandIn({
    apiLocalStorage: { set: () => undefined },
    apiVantor: {
      raGameLookup: () => ({ pendingHydration: false, raGame: null, achievements: [] }),
      raUserGameAchievementGrid: () => grid,
      raUserGameProgress: () => progress,
      ...answers,
    },
  })
  // Stores outlive a single test, so they are emptied before the panel renders. Otherwise it could
  // show what an earlier test loaded and ask for nothing.
  accountStoresClear()
  render(<AchievementListPanel game={gameShown} />, { wrapper: MemoryRouter })
  return core
}
/**
 * Reads the group headings in document order, so a comparison checks the counts and the order of
 * the groups at once.
 */
const headings = () => screen.getAllByRole('heading', { level: 3 }).map(({ textContent }) => textContent)

// Several tests provoke failures on purpose, and this keeps the error output out of the test log.
beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

test('an achievement that falls in the running game moves to the earned ones at once, and counts once', async () => {
  panelOpen()
  await screen.findByText('Deed 1')
  expect(headings()).toEqual(['Earned · 1', 'Locked · 2'])
  // The second achievement is marked once as plain and twice as hardcore. Three marks must still
  // move the earned count from 1 to 2 only, with the hardcore mark showing.
  await act(async () => {
    raUnlockMarkLocal(7, 2, false)
    raUnlockMarkLocal(7, 2, true)
    raUnlockMarkLocal(7, 2, true)
  })
  expect(headings()).toEqual(['Earned · 2', 'Locked · 1'])
  expect(screen.getByText('HC')).toBeTruthy()
  // The header's parts join without spaces in textContent. Two of three are unlocked, worth 10 +
  // 20 = 30 of 60 points.
  expect(document.querySelector('header')?.textContent).toBe('2 / 3Unlocked30 / 60PTS')
})

// A string, or an object whose achievements are no list, must count as a failure just like a
// status 500. A silent service has a text of its own.
test.each([
  { why: 'a refusal', answer: { statusCode: 500, message: 'x' }, text: 'Could not load achievement list.' },
  { why: 'nonsense', answer: 'Welcome!' as never, text: 'Could not load achievement list.' },
  { why: 'half an answer', answer: { achievements: {} } as never, text: 'Could not load achievement list.' },
  { why: 'a silent service', answer: SERVICE_FAILURE_FALLBACK, text: 'The online service does not answer.' },
])('$why is told, and not taken for a game without achievements', async ({ answer, text }) => {
  const core = panelOpen({ raUserGameAchievementGrid: () => answer, raUserGameProgress: () => answer })
  await screen.findByText(text)
  expect(screen.queryByText('No achievements found for this game.')).toBeNull()
  expect(screen.queryByText('Unlocked')).toBeNull()
  // Only the grid recovers here, and the progress keeps its bad answer. The list must appear all
  // the same after the retry.
  core.answersAdd({ apiVantor: { raUserGameAchievementGrid: () => grid } })
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('Deed 1')
})

test('an achievement that falls after the progress was refused has it asked for again', async () => {
  // The list comes up from the grid alone, although the progress is refused.
  const core = panelOpen({ raUserGameProgress: () => ({ statusCode: 500, message: 'x' }) })
  await screen.findByText('Deed 1')
  const unlocks = { ...progress.unlocks, 2: { earnedAt: '2026-03-06T12:00:00Z', earnedAtHardcore: null } }
  // The better answer is put in place before the mark, because the mark is what sets off the new
  // request.
  core.answersAdd({ apiVantor: { raUserGameProgress: () => ({ ...progress, numAwardedToUser: 2, unlocks }) } })
  await act(async () => raUnlockMarkLocal(7, 2, false))
  expect(headings()).toEqual(['Earned · 2', 'Locked · 1'])
})

test('achievements alone that stay silent are given up, and can be asked for again', async () => {
  // The fake clock has to be running before the panel opens, so that the panel's time limit is set
  // on it.
  vi.useFakeTimers()
  // A promise that never settles plays a service that neither answers nor fails, while the
  // progress answers as usual.
  const core = panelOpen({ raUserGameAchievementGrid: () => new Promise<never>(() => {}) })
  // After 14 seconds the panel still loads and after 16 it has given up, so the limit must lie
  // between the two. getByRole and getByText throw when they find nothing, which makes them checks
  // in themselves.
  await act(() => vi.advanceTimersByTimeAsync(14_000))
  screen.getByRole('status', { name: 'Loading achievements' })
  await act(() => vi.advanceTimersByTimeAsync(2000))
  screen.getByText('The online service does not answer.')
  // Real time must be back before the click, because user-event and the find queries wait on
  // timers that a stopped clock would never fire.
  vi.useRealTimers()
  core.answersAdd({ apiVantor: { raUserGameAchievementGrid: () => grid } })
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await screen.findByText('Deed 1')
})

// Three reasons for an empty panel: no linked game, no credentials, and a list that is truly
// empty.
test.each([
  { idRa: null, answers: {}, text: 'No RetroAchievements match is linked for this game.' },
  {
    idRa: 7,
    answers: { raUserGameAchievementGrid: () => ({ noCredentials: true as const }) },
    text: /^Add your RetroAchievements username/,
  },
  {
    idRa: 7,
    answers: { raUserGameAchievementGrid: () => ({ ...grid, achievements: [] }) },
    text: 'No achievements found for this game.',
  },
])('without a list the panel says why: $text', async ({ idRa, answers, text }) => {
  const core = panelOpen(answers, { ...game, idRa })
  await screen.findByText(text)
  // Without a linked id the service must not be asked at all, and with one it is asked exactly
  // once.
  await waitFor(() => expect(core.callsOf('apiVantor', 'raUserGameAchievementGrid')).toHaveLength(idRa ? 1 : 0))
})

// An award decides the label even against the counts, as the first row shows. 7 of 9 is 77.8 and
// rounds to 78, 12 of 9 stops at 100, and 0 of 0 gives 0 and not NaN.
test.each([
  { kind: 'completed', numAwarded: 0, maxPossible: 0, label: 'MASTERED', percent: 0 },
  { kind: 'beaten-softcore', numAwarded: 7, maxPossible: 9, label: 'BEATEN', percent: 78 },
  { kind: null, numAwarded: 12, maxPossible: 9, label: 'IN PROGRESS', percent: 100 },
  { kind: null, numAwarded: 0, maxPossible: 9, label: 'NOT STARTED', percent: 0 },
] as const)('$numAwarded of $maxPossible with the award $kind reads $label, $percent %', (row) => {
  const entry = { ...row, highestAwardKind: row.kind, numAwardedHardcore: 0 }
  expect([raProgressStatusLabel(entry), raCompletionPercent(entry)]).toEqual([row.label, row.percent])
})

test('addresses and dates as the site has them', () => {
  ipcStandIn()
  // A blank badge name gives no address, and spaces around a name are trimmed.
  expect([raBadgeUrl('  '), raBadgeUrl(' 12345 ')]).toEqual([undefined, 'https://media.ra.example/Badge/12345.png'])
  // Null gives the placeholder picture, while a full address passes through unchanged.
  expect([raImageUrl(null), raImageUrl('https://x/y.png')]).toEqual([
    'https://ra.example/Images/000000.png',
    'https://x/y.png',
  ])
  // Months count from 0 in the Date constructor, so 2 is March. A text that is no date is cut to
  // its first word.
  expect([raShortDate(new Date(2026, 2, 5)), raUnlockDayText('soon enough')]).toEqual(['03/05/26', 'soon'])
  // Late in the evening before, where the tests run.
  expect(raUnlockDayText('2026-03-06 01:30:00')).toBe('03/05/26')
  // The first unlock's hardcore date is earlier than its plain one and must still win, so February
  // is expected and not May. The second has no readable date and is passed over.
  const unlocks = [
    { dateEarned: '2026-05-01 00:00:00', dateEarnedHardcore: '2026-02-01 00:00:00' },
    { dateEarned: 'never', dateEarnedHardcore: null },
  ]
  expect(raLastUnlockDate(unlocks)?.toISOString()).toBe('2026-02-01T00:00:00.000Z')
})
