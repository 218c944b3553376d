import { expect, test } from 'vitest'
import type { Emulator, LaunchEmulator } from '../../common/records'
import { isPathInside } from '../state/emulators/isPathInside'
import { biosTabsOf, emulatorRequiresBios } from './bios/emulatorBios'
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

const needs = (code: string, biosRequired?: number) => ({ system: { code, biosRequired } })
test.each([
  ['PS3 alone', 'STANDALONE', [needs('PS3', 1)], ['Firmware']],
  ['PS3 beside PS2', 'STANDALONE', [needs('PS3', 1), needs('PS2', 1)], ['Firmware', 'BIOS']],
  ['PS3 beside a PS2 that needs nothing', 'STANDALONE', [needs('PS3', 1), needs('PS2', 0)], ['Firmware']],
  ['PS1', 'STANDALONE', [needs('PS1')], ['BIOS']],
  ['a system without such files', 'STANDALONE', [needs('NES')], []],
  ['any system with cores', 'CORE_FRONTEND', [needs('PS3', 1)], ['BIOS']],
])('an emulator of %s, a %s, has the tabs %j', (_title, kind, systemEmulators, tabs) => {
  const { hasFirmware, hasBios } = biosTabsOf({ kind, systemEmulators } as Parameters<typeof biosTabsOf>[0])
  expect([hasFirmware && 'Firmware', hasBios && 'BIOS'].filter(Boolean)).toEqual(tabs)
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
  // The emulator that was installed last comes first.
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
