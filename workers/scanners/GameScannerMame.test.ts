/*
 * Scans a temporary library of small archives, one of them unreadable, and compares the records
 * and progress calls with fixed lists.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { zipCreate } from '../testing/zipCreate'
import { GameScannerMame } from './GameScannerMame'

const library = folderTemporary()

test('a merged archive gives one record for each of its sets, a damaged one for its own', async () => {
  // The loose file belongs to the archive's own set and the top-level folders are clones; the
  // expected list holds no set for deep/er.
  const merged = { 'starq.bin': 'a', 'starqj/': '', 'starqj/rom': 'b', 'starqu/x.bin': 'c', 'deep/er/x.bin': 'd' }
  mkdirSync(join(library, 'sub'))
  mkdirSync(join(library, 'empty'))
  writeFileSync(join(library, 'sub/starq.zip'), await zipCreate(merged))
  writeFileSync(join(library, 'sub/starqj.zip'), await zipCreate({ rom: 'b' }))
  writeFileSync(join(library, 'broken.zip'), 'no zip')
  const progress: string[] = []
  const scanner = new GameScannerMame(
    { code: 'MAME', validExtensions: ['zip'] } as never,
    [
      { id: 'f', path: library },
      { id: 'e', path: join(library, 'empty') },
    ],
    { onProgress: (current, total) => progress.push(`${current}/${total}`) },
  )
  const files = await scanner.filesScan()
  // Both archives yield the path sub/starqj.zip, so starqj is listed once. No starqu.zip exists,
  // yet its record names one beside the merged archive.
  expect(files.map(({ title, path }) => [title, path])).toEqual([
    ['broken', join(library, 'broken.zip')],
    ['starq', join(library, 'sub/starq.zip')],
    ['starqj', join(library, 'sub/starqj.zip')],
    ['starqu', join(library, 'sub/starqu.zip')],
  ])
  expect(files[2]).toMatchObject({ folderId: 'f', systemCode: 'MAME', catalogId: null })
  // The last 0/1 comes from the empty folder, which stops before it has a total.
  expect(progress).toEqual(['0/1', '0/3', '1/3', '2/3', '3/3', '0/1'])
})
