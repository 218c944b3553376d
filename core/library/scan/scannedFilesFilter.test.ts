/*
 * Runs the extension filter on paths of four systems with one allowed extension, written in mixed
 * case.
 */
import { expect, test } from 'vitest'
import type { SystemCodeType } from '../../../common/enumerations'
import { scannedUserFilesKeepValidExtensions } from './scannedFilesFilter'

test.each<[SystemCodeType, string[], string[]]>([
  ['SNES', ['a.SFC', 'b.v1.sfc'], ['sfc', 'notes.txt', 'steam://5']],
  ['PS3', ['USRDIR/EBOOT.BIN', 'a.sfc'], ['other.bin']],
  ['WIIU', ['Star Quest', 'Dr. Quest [AQUE01]'], ['a.wua']],
  ['PC', ['steam://5'], ['Star Quest']],
])('of %s, %j stay', (code, kept, dropped) => {
  // The dropped paths come first, so the result differs from the input.
  const files = [...dropped, ...kept].map((path) => ({ folderId: 'f', path }))
  expect(scannedUserFilesKeepValidExtensions(files, ['Sfc'], code).map(({ path }) => path)).toEqual(kept)
  // An empty list of extensions switches the filter off.
  expect(scannedUserFilesKeepValidExtensions(files, [], code)).toEqual(files)
})
