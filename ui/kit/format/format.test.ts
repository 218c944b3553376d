/*
 * Checks the formatters, the option list and the folder of a path against tables of inputs and
 * expected texts. Tests that depend on the present moment freeze the clock first, and the hook
 * after each test gives the real one back.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { formatDuration, formatPlayTime, fromNowLocal, timeAgo } from './formatters'
import { listToOptions } from './options'
import { platformDirname } from './platformDirname'

afterEach(() => {
  vi.useRealTimers()
})

// Rounding comes before the split: 59.6 becomes 60, hence "1:00" and "1m" and not "0:60". A play
// time drops the seconds left over, so 65 is "1m".
test.each([
  [0, '0:00', '0m'],
  [59.6, '1:00', '1m'],
  [65, '1:05', '1m'],
  [3600, '60:00', '1h'],
  [3665, '61:05', '1h 1m'],
  [Number.NaN, '', '0m'],
])('%d seconds read "%s" as a track and "%s" as a play time', (seconds, duration, playTime) => {
  expect([formatDuration(seconds), formatPlayTime(seconds)]).toEqual([duration, playTime])
})

test('a stored time is read as UTC, whether it says so or not', () => {
  vi.useFakeTimers({ now: new Date('2026-03-01T12:00:00Z') })
  for (const time of ['2026-03-01T09:00:00.000Z', '2026-03-01T09:00:00', '2026-03-01 09:00:00']) {
    expect(fromNowLocal(time)).toBe('about 3 hours ago')
  }
  // This computer's clock is slow.
  expect(fromNowLocal('2026-03-01 12:05:00')).toBe('less than a minute ago')
})

test.each([
  [45, '45s ago'],
  [120, '2m ago'],
  [125, '2m 5s ago'],
  [5400, '1h 30m ago'],
  [25 * 3600, 'a day ago'],
  [72 * 3600, '3 days ago'],
])('%i seconds ago reads %s', (seconds, text) => {
  // With a frozen clock the difference is exact. The time is then stripped to the form "2026-03-10
  // 11:59:15", which names no zone.
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') })
  const time = new Date(Date.now() - seconds * 1000).toISOString()
  expect(timeAgo(time.replace('T', ' ').replace('.000Z', ''))).toBe(text)
})

test('a list of records becomes options, headed by one for no choice', () => {
  const systems = [{ code: 'NES', title: 'Eight bits' }]
  expect(listToOptions(systems, 'code', 'title')).toEqual([
    { value: null, label: 'ANY' },
    { value: 'NES', label: 'Eight bits' },
  ])
  expect(listToOptions([] as typeof systems, 'code')).toEqual([{ value: null, label: 'ANY' }])
})

// Separators at the end are trimmed first: "C:\Games\" becomes "C:\Games", whose folder "C:" gets
// its backslash back, while "C:\" shrinks to "C:" and has no folder left. Off Windows, backslashes
// count as slashes.
test.each([
  ['win32', 'C:\\Games\\rom.zip', 'C:\\Games'],
  ['win32', 'C:\\rom.zip', 'C:\\'],
  ['win32', 'C:\\Games\\', 'C:\\'],
  ['win32', 'C:\\', '.'],
  ['win32', '\\rom.zip', '\\'],
  ['win32', '/rom.zip', '.'],
  ['win32', 'rom.zip', '.'],
  ['linux', '/home/user/rom.zip', '/home/user'],
  ['linux', '/rom.zip', '/'],
  ['linux', '/', '.'],
  ['linux', 'a\\b\\c', 'a/b'],
  ['linux', '', '.'],
])('on %s the folder of "%s" is "%s"', (platform, path, folder) => {
  expect(platformDirname(path, platform)).toBe(folder)
})
