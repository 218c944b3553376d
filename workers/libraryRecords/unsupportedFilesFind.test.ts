/*
 * Both filters run on small hand-made records: `starq` in the catalogue covers `/roms/starq.zip`
 * but not `/roms/StarQ.zip`, and a null or absent `isSupported` counts as unsupported just like
 * false.
 */
import { expect, test } from 'vitest'
import type { UserFile } from '../../common/records'
import { unsupportedFilesFind, unsupportedSetsFind } from './unsupportedFilesFind'

test('MAME sets are known by their exact code, other files by what the service says', () => {
  const files = (values: object[]) => values as UserFile[]
  const sets = files([{ path: '/roms/starq.zip' }, { path: '/roms/StarQ.zip' }, { path: '/roms/other.zip' }])
  expect(unsupportedSetsFind({ catalog: [{ code: 'starq' }], userFiles: sets })).toEqual(sets.slice(1))
  const others = files([{ isSupported: true }, { isSupported: false }, { isSupported: null }, {}])
  expect(unsupportedFilesFind(others)).toEqual(others.slice(1))
})
