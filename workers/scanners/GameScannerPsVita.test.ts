/*
 * Checks which PS Vita folders and packages become games, and where title and id come from when
 * param.sfo is incomplete.
 */
import { expect, test } from 'vitest'
import { libraryScan } from '../testing/libraryScan'
import { paramSfoCreate } from '../testing/paramSfoCreate'
import { GameScannerPsVita } from './GameScannerPsVita'

test('installed games are told by their param.sfo, packages by their names', async () => {
  const { found, warnings } = await libraryScan(
    GameScannerPsVita,
    { code: 'PSVITA', validExtensions: ['vpk', 'bin'] },
    {
      'Star Quest (EU).vpk': '',
      'a/VNTR00001/eboot.bin': '',
      'a/VNTR00001/other.vpk': '',
      'a/VNTR00001/sce_sys/param.sfo': paramSfoCreate({ TITLE: 'Nova', TITLE_ID: 'VNTR00009' }),
      'b/VNTR00002 (v1)/eboot.bin': '',
      'b/VNTR00002 (v1)/sce_sys/param.sfo': paramSfoCreate({ TITLE: 5 }),
      'c/eboot.bin': '',
      'c/inner/Orbit.vpk': '',
      'd/eboot.bin': '',
      'd/sce_sys/param.sfo': 'broken',
    },
  )
  // The number in b is not a text, so the folder's name steps in: cleaned as the title, whole as
  // the id. Folder c has no param.sfo and is no game folder, so the package inside it is found.
  // Folder d has a broken one and gives nothing.
  expect(found.map(({ path, title, catalogId }) => [path, title, catalogId])).toEqual([
    ['Star Quest (EU).vpk', 'Star Quest (EU)', null],
    ['a/VNTR00001/eboot.bin', 'Nova', 'VNTR00009'],
    ['b/VNTR00002 (v1)/eboot.bin', 'VNTR00002', 'VNTR00002 (v1)'],
    ['c/inner/Orbit.vpk', 'Orbit', null],
  ])
  // Sorted because the order in which the folders are handled is not part of the test.
  expect(warnings.sort()).toEqual([
    expect.stringMatching(/^\[PsVitaScanner\] Failed to parse SFO at \/c\/sce_sys\/param.sfo: ENOENT/),
    '[PsVitaScanner] Failed to parse SFO at /d/sce_sys/param.sfo: Invalid magic number in header',
  ])
})
