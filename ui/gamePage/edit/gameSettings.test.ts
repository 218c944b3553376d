/*
 * Checks the pure functions behind the game settings dialog, without rendering anything. Launch
 * options go from stored form to form values and back, titles are compared with the catalogue's,
 * new records are merged into a form that is being edited, and film addresses are reduced to ids.
 * The settings tests share one game and one user record, built afresh for each call so that a test
 * can vary single fields.
 */
import { expect, test } from 'vitest'
import type { EmulatorCommands, Game, UserFile, UserGame } from '../../../common/records'
import { emulatorCommandsForm, emulatorCommandsNormalize } from './emulatorCommands'
import { gameSettingsChanges, gameSettingsMerge, gameSettingsMissing, gameSettingsOf } from './gameSettings'
import { youTubeVideoIdParse } from './youTubeVideoIdParse'

/**
 * The options are taken as unknown so that rows can hold shapes that the types forbid, such as the
 * text 'false' for a boolean.
 */
const stored = (emulatorCommands: unknown, systemCode = 'PC') =>
  ({ emulatorCommands, systemCode }) as Pick<UserFile, 'emulatorCommands' | 'systemCode'>

// Rows without a platform run as 'linux', where an unanswered shell question stays null and is
// left out of what is saved. That is why the same empty options give null there but a ticked shell
// on 'win32'.
test.each<{ why: string; file: ReturnType<typeof stored>; platform?: string; saved: unknown }>([
  {
    why: 'on Windows the first save keeps the shell, which starts ticked',
    file: stored(null),
    platform: 'win32',
    saved: { nativePc: { useWindowsShell: true } },
  },
  { why: 'elsewhere nobody was asked', file: stored(null), saved: null },
  { why: 'blanks are nothing', file: stored({ nativePc: { args: '  ', cwd: ' ' } }), saved: null },
  {
    why: 'a list of arguments becomes a line that reads the same',
    file: stored({ nativePc: { args: ['-x', 'My Saves'], useWindowsShell: 'false' } }),
    saved: { nativePc: { args: '-x "My Saves"', useWindowsShell: false } },
  },
  {
    why: 'a command before the game tells whether the game waits for it',
    file: stored({ nativePc: { preLaunch: { command: ' /a.sh ' } } }),
    saved: { nativePc: { preLaunch: { command: '/a.sh', waitForExit: false } } },
  },
  {
    why: 'options of another system go, what nobody here knows stays',
    file: stored({ nativePc: { args: '-x' }, cmdFile: 'run', other: 1 }, 'NES'),
    saved: { other: 1 },
  },
  {
    why: 'FM Towns files keep their command',
    file: stored({ cmdFile: ' run ' }, 'FMTOWNS'),
    saved: { cmdFile: 'run' },
  },
])('launch options: $why', ({ file, platform = 'linux', saved }) => {
  // Both directions run in a row, so each case states what an untouched form would save.
  const form = emulatorCommandsForm(file, platform)
  expect(emulatorCommandsNormalize(form, file.systemCode)).toEqual(saved as EmulatorCommands | null)
})

const game = { id: 'game', title: 'Castle', titleSort: 'castle' } as Game
const userGameOf = (fields: Partial<UserGame> = {}) =>
  ({
    id: 'mine',
    gameId: 'game',
    title: null,
    titleSort: null,
    userFiles: [{ id: 'a', title: 'A', path: '/a.nes', systemCode: 'NES' }],
    ...fields,
  }) as UserGame
const settingsOf = (fields?: Partial<UserGame>) => gameSettingsOf(game, userGameOf(fields), 'linux')

test('a title that is the catalogue’s, or none, is no title of the player’s own', () => {
  const saved = (title: string, titleSort: string) =>
    gameSettingsChanges({ ...settingsOf(), title, titleSort }, game).preferences
  // Trimmed, ' Castle ' equals the catalogue's title, and the empty sort title counts as none, so
  // both become null.
  expect(saved(' Castle ', '')).toMatchObject({ title: null, titleSort: null })
  expect(saved(' My Castle ', 'b')).toMatchObject({ title: 'My Castle', titleSort: 'b' })
  expect(
    gameSettingsMissing({ ...settingsOf(), userFiles: [{ ...settingsOf().userFiles[0]!, title: ' ' }] }),
  ).toBeTruthy()
})

test('a new record keeps what the player has changed, and brings all the rest', () => {
  const before = settingsOf()
  // A deep copy, because the next lines change a nested row and `before` must keep the old values
  // to compare with.
  const typed = structuredClone(before)
  typed.userFiles[0]!.title = 'typed'
  typed.defaultUserFileId = 'a'
  const files = [
    { id: 'b', title: 'B', systemCode: 'NES' },
    { id: 'a', title: 'A2', systemCode: 'NES', overrideUserEmulatorId: 'ra' },
  ] as UserFile[]
  // Row 'a' is found by id although it now comes second. Its title went from 'A' to 'typed' and
  // stays, while its emulator was null both before and after, so the new 'ra' comes through. Row
  // 'b' has no earlier state and is taken whole.
  const now = settingsOf({ title: 'New', userFiles: files })
  expect(gameSettingsMerge(now, before, typed)).toMatchObject({
    title: 'New',
    defaultUserFileId: 'a',
    userFiles: [
      { id: 'b', title: 'B' },
      { id: 'a', title: 'typed', overrideUserEmulatorId: 'ra' },
    ],
  })
})

// The id must have exactly 11 characters, so the one ending in 12 fails. A bare id is read as a
// host name, and a host that merely begins with a known name is not that host.
test.each([
  ['youtube.com/watch?v=abcdefghi_1', 'abcdefghi_1'],
  [' HTTPS://www.youtube.com/watch?t=4&v=abcdefghi-1 ', 'abcdefghi-1'],
  ['m.youtube.com/watch?v=abcdefghi_1', 'abcdefghi_1'],
  ['https://youtu.be/abcdefghi_1/more?t=3', 'abcdefghi_1'],
  ['abcdefghi_1', null],
  ['youtube.com/watch?v=abcdefghi_12', null],
  ['https://youtube.com.evil.example/watch?v=abcdefghi_1', null],
  ['https://', null],
])('%s is the film %s', (address, id) => {
  expect(youTubeVideoIdParse(address)).toBe(id)
})
