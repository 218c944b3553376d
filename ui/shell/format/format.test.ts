/*
 * Checks the helpers that turn records and raw values into what the player sees: durations,
 * relative times, options, the order of files, the right to author challenges and the folder of a
 * path. Edge cases such as missing values, unknown ids and root folders stand beside the plain
 * ones. Only the relative times need a fixed clock.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { UserType } from '../../../common/enumerations'
import type { BetaFeatures, UserFile } from '../../../common/records'
import { formatDuration, formatPlayTime, fromNowLocal } from './formatters'
import { listToOptions } from './options'
import { orderUserFiles } from './orderUserFiles'
import { canAuthorChallenges } from './permissions'
import { platformDirname } from './platformDirname'

// Runs after a failed test as well, so a frozen clock cannot reach the next one.
afterEach(() => {
  vi.useRealTimers()
})

// Both round to whole seconds first, so 59.6 is a full minute. A track never goes over to hours:
// 3665 seconds are 61 minutes and 5 seconds. A play time drops the seconds, and after full hours
// the zero minutes too.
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
  // Three spellings of one moment, three hours before the fixed clock. Without the reading as UTC,
  // the last two would shift with the time zone of the machine.
  for (const time of ['2026-03-01T09:00:00.000Z', '2026-03-01T09:00:00', '2026-03-01 09:00:00']) {
    expect(fromNowLocal(time)).toBe('about 3 hours ago')
  }
})

test('a list of records becomes options, headed by one for no choice', () => {
  const systems = [{ code: 'NES', title: 'Eight bits' }]
  expect(listToOptions(systems, 'code', 'title')).toEqual([
    { value: null, label: 'ANY' },
    { value: 'NES', label: 'Eight bits' },
  ])
  // The option for no choice is there even without records.
  expect(listToOptions([] as typeof systems, 'code')).toEqual([{ value: null, label: 'ANY' }])
})

test('files are offered by region, version and disc, with the default file first', () => {
  const file = (id: string, region: string, version: string | null = null, discNumber: number | null = null) =>
    ({ id, region, version, discNumber }) as UserFile
  // Listed out of order, so that only real sorting gives the expected result.
  const files = [
    file('no version', 'US'),
    file('de', 'DE'),
    file('eu', 'EU'),
    file('jp', 'JP'),
    file('b', 'US', '1.1'),
    file('disc 2', 'US', '1.0', 2),
    file('disc 1', 'US', '1.0', 1),
  ]
  // US comes before JP, EU and DE. Within US, version 1.0 precedes 1.1 and a missing version comes
  // last; within 1.0 the discs go by number.
  const sorted = ['disc 1', 'disc 2', 'b', 'no version', 'jp', 'eu', 'de']
  const ids = (defaultId?: string) => orderUserFiles(files, defaultId).map(({ id }) => id)
  expect(ids()).toEqual(sorted)
  // A default that no file carries changes nothing.
  expect(ids('gone')).toEqual(sorted)
  expect(ids('eu')).toEqual(['eu', ...sorted.filter((id) => id !== 'eu')])
  expect(orderUserFiles(null)).toEqual([])
})

test('challenges are authored by administrators and by those to whom it was granted', () => {
  expect(canAuthorChallenges(null, UserType.ADMIN)).toBe(true)
  expect(canAuthorChallenges({ challenge_author: true }, UserType.USER)).toBe(true)
  // Only the boolean grants the right; the text true does not.
  expect(canAuthorChallenges({ challenge_author: 'true' } as unknown as BetaFeatures, UserType.USER)).toBe(false)
})

// The platform is an argument, so both kinds of path can be checked on any machine. A root keeps
// its separator, as in C:\ for C:\rom.zip, and a bare file name gives a dot. On linux a\b\c
// becomes a/b, so backslashes separate there too but come out as slashes.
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
