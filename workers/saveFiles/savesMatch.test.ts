import { utimesSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fileWrite, folderTemporary, pathBelow } from '../../tests/support/temporaryFiles'
import type { SaveScanTarget } from '../protocol/WorkerJobs'
import { savesMatch } from './savesMatch'

const retroarch = { scope: 'PER_ROM_FILE', extensions: ['.srm', '.rtc'] } as const
const duckstation = { scope: 'PER_ROM_FILE', extensions: ['.mcd'], isNumbered: true } as const
const ppsspp = { scope: 'PER_ROM_FOLDER', extensions: [] } as const

/** The saves that are matched to one game of the library. Of these files, a later one in the list is newer. */
async function savesOf(path: string, rule: object, saves: string[], catalogId: string | null = null) {
  const pathSaves = `${folderTemporary()}/`
  for (const [at, name] of saves.entries())
    utimesSync(fileWrite(join(pathSaves, name), name.startsWith('opened') ? '\0' : name), at + 1, at + 1)
  const target = { ...rule, pathSaves, systemCodes: ['SNES'] } as unknown as SaveScanTarget
  // The target is given twice, because the saves folders of an emulator and of its core often overlap.
  const found = await savesMatch([target, target], [{ id: 'f', path, catalogId, systemCode: 'SNES' }])
  return found.map(({ folder, names }) => names.map((name) => pathBelow(pathSaves, join(folder, name))))
}

test.each([
  ['game.sfc', retroarch, ['GAME.SRM', 'game.rtc', 'Game.sav', 'Game II.srm'], [['GAME.SRM', 'game.rtc']]],
  ['C:\\roms\\Game.sfc', retroarch, ['Snes9x/Game.srm', 'bsnes/Game.srm'], [['bsnes/Game.srm']]],
  ['Game.sfc', retroarch, ['bsnes/Game.srm', 'opened/Game.srm'], [['bsnes/Game.srm']]],
  ['Game (USA).sfc', retroarch, ['Game (USA) [!].srm'], []],
  ['Game.cue', duckstation, ['Game_2.mcd', 'Game_1.mcd', 'Game_A.mcd', 'Game 1.mcd'], [['Game_1.mcd', 'Game_2.mcd']]],
  ['Game_2.cue', duckstation, ['Game_2.mcd'], [['Game_2.mcd']]],
])('%s with %j: of %j belong %j', async (path, rule, saves, own) => {
  expect(await savesOf(`/roms/${path}`, rule, saves)).toEqual(own)
})

test('a folder with the catalogue id of the game goes before one with its name', async () => {
  const saves = ['ULUS1/a/x', 'ULUS1/b', 'Game/x', 'Other/x']
  expect(await savesOf('/roms/Game.iso', ppsspp, saves, 'ULUS1')).toEqual([['ULUS1/a/x', 'ULUS1/b']])
  expect(await savesOf('/roms/Game.iso', ppsspp, saves)).toEqual([['Game/x']])
})
