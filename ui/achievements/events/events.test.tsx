import { act, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import type { RaEventGroup } from '../../../common/records'
import {
  dailyEventAchievements,
  eventsEarliestExpiry,
  weeklyEventAchievements,
} from '../../state/achievements/eventGroups'
import { ExpiryCountdown, formatTimeLeft } from './ExpiryCountdown'

afterEach(() => vi.useRealTimers())

test.each([
  [90_061_000, '1d 1h'],
  [86_400_000, '1d 0h'],
  [3_723_000, '1:02:03'],
  [3_599_000, '59:59'],
  [500, '0:00'],
  [0, 'Expired'],
])('%i ms are left as "%s"', (ms, text) => expect(formatTimeLeft(ms)).toBe(text))

test('the time runs out before the eyes of the player', () => {
  vi.useFakeTimers()
  render(<ExpiryCountdown expiresAtMs={Date.now() + 2000} scopeLabel="Weekly" />)
  expect(screen.getByRole('timer').textContent).toBe('Expires in 0:02')
  act(() => vi.advanceTimersByTime(2000))
  expect(screen.getByRole('timer').textContent).toBe('Weekly expired')
})

test('the achievements of the day stand apart from those of the week, the first to end first', () => {
  const group = (slug: string, ...expiries: (string | undefined)[]) =>
    ({ slug, achievements: expiries.map((expiresAt) => ({ entryId: `${slug} ${expiresAt}`, expiresAt })) }) as never
  const groups: RaEventGroup[] = [
    group('Vantor-Weekly-10', '2026-01-05'),
    group('vantor-daily-5', undefined, '2026-01-03'),
    group('vantor-daily-2', 'some day', '2026-01-02 00:00:00'),
    group('aotw-12', '2026-01-01'),
  ]
  const daily = dailyEventAchievements(groups)
  expect(daily.map(({ achievement }) => achievement.expiresAt)).toEqual([
    '2026-01-02 00:00:00',
    '2026-01-03',
    'some day',
    undefined,
  ])
  expect(weeklyEventAchievements(groups)).toHaveLength(1)
  expect(eventsEarliestExpiry(daily)).toBe(Date.parse('2026-01-02'))
  expect(eventsEarliestExpiry([])).toBeNull()
})
