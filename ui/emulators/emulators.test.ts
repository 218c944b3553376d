import { expect, test } from 'vitest'
import type { Emulator, LaunchEmulator } from '../../common/records'
import { emulatorRequiresBios } from './bios/emulatorBios'
import { isPathInside } from './install/isPathInside'
import { type EmulatorSort, emulatorsListed, emulatorsShown } from './list/emulatorsList'

test.each([
  ['of no system', [], true],
  ['of a system that is not told of', [{ system: {} }], true],
  ['of a system that needs none', [{ system: { biosRequired: 0 } }, { system: {} }], false],
  ['where one spelling is empty', [{ system: { biosRequired: null, bios_required: '0' } }], false],
  ['where both are missing or empty', [{ system: { biosRequired: null } }], true],
  ['where one of its systems needs some', [{ system: { bios_required: 1 } }, { system: { biosRequired: 0 } }], true],
])('an emulator %s needs BIOS files: %s', (_title, links, isNeeded) => {
  expect(emulatorRequiresBios(links as never)).toBe(isNeeded)
})

test.each([
  ['linux', '/data/emulators/ra/1.0', true],
  ['linux', '/data/emulators', false],
  ['linux', '/data/emulators-old/ra', false],
  ['linux', '/data/emulators/../ra', false],
  ['linux', '/DATA/emulators/ra', false],
  ['win32', '\\Data\\Emulators\\ra\\', true],
])('on %s, %s lies in the folder of the program: %s', (platform, path, isInside) => {
  expect(isPathInside(path, '/data/emulators', platform)).toBe(isInside)
})

test.each<[EmulatorSort, string[]]>([
  ['default', ['b', 'c', 'a']],
  ['titleDesc', ['c', 'b', 'a']],
  // The one that was installed last stands first.
  ['recent', ['a', 'c', 'b']],
])('sorted by %s, the installed emulators are %j', (sort, titles) => {
  const emulators = ['a', 'b', 'c', 'd'].map((title, index) => ({
    id: title,
    title,
    sortOrder: title === 'a' ? 9 : index,
    systemEmulators: [{ system: { code: 'NES' } }],
  })) as unknown as Emulator[]
  const installed = ['b', 'c', 'a'].map((emulatorId) => ({ emulatorId }) as LaunchEmulator)
  const query = { tab: 'installed' as const, q: ' ', system: 'NES', sort }
  const shown = emulatorsShown(emulatorsListed(emulators, installed), installed, query)
  expect(shown.map(({ emulator }) => emulator.title)).toEqual(titles)
})
