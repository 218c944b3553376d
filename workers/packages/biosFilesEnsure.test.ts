/*
 * Runs `biosFilesEnsure` on real files: a local server offers the downloads, and each test gets a
 * new temporary folder as the BIOS folder. The tests share `server` and `folder`. Each sets what
 * the server offers, may put files of the player in place, and then compares the returned counts
 * with what lies on disk. Several call `ensure` twice, since the second run has to build on what
 * the first one left.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { fileServer } from '../../tests/support/fileServer'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import type { BiosWantedFile } from '../protocol/WorkerJobs'
import { zipCreate } from '../testing/zipCreate'
import { biosFilesEnsure } from './biosFilesEnsure'

const server = fileServer()
let folder = ''
const at = (name: string) => join(folder, name)

beforeEach(() => {
  folder = folderTemporary()
})

/**
 * Builds the job's input from bare names: `all.zip` becomes the id `all-zip` with the extension
 * `ZIP`. A wanted file counts as required unless the test overrides it.
 */
const ensure = (files: string[], wanted: Partial<BiosWantedFile>[] = []) =>
  biosFilesEnsure({
    id: 'job',
    biosPath: folder,
    systemFiles: files.map((file) => ({
      id: file.replace(/\W/g, '-'),
      url: server.urlOf(`/${file}?sign=1`),
      file,
      fileExtension: file.split('.').at(-1)!.toUpperCase(),
    })),
    requiredFiles: wanted.map((file) => ({ fileName: '', required: true, alternateNames: [], ...file })),
  })

test('BIOS files are fetched once, and what the player has stays as it is', async () => {
  server.files = { '/sub/a.bin': 'theirs', '/mine.bin': 'theirs' }
  fileWrite(at('mine.bin'), 'mine')
  const wanted = [{ fileName: 'MINE.BIN' }, { fileName: 'x', alternateNames: ['sub/a.bin'] }]
  // Only `sub/a.bin` is counted, as `mine.bin` is there already. `MINE.BIN` is met in spite of its
  // capitals, and `x` by its alternate name.
  expect(await ensure(['sub/a.bin', 'mine.bin'], wanted)).toMatchObject({ success: true, downloaded: 1, extracted: 0 })
  expect([readFileSync(at('sub/a.bin'), 'utf8'), readFileSync(at('mine.bin'), 'utf8')]).toEqual(['theirs', 'mine'])
  expect(await ensure(['sub/a.bin'], wanted)).toMatchObject({ success: true, downloaded: 0 })
})

test.each(['', '<html>Sign in to this network</html>'])('no BIOS file comes of "%s"', async (content) => {
  server.files = { '/a.bin': content }
  await expect(ensure(['a.bin'], [{ fileName: 'a.bin' }])).rejects.toThrow(/web page came|is empty/)
  expect(readdirSync(folder)).toEqual([])
})

test('an archive is unpacked once, and again when a needed file is gone', async () => {
  server.files = { '/all.zip': await zipCreate({ 'a.bin': 'theirs', 'b.bin': 'theirs' }) }
  fileWrite(at('b.bin'), 'mine')
  const wanted = [{ fileName: 'a.bin' }]
  expect(await ensure(['all.zip'], wanted)).toMatchObject({ success: true, downloaded: 1, extracted: 1 })
  const marker = JSON.parse(readFileSync(at('.bios-extracted/all-zip.done'), 'utf8'))
  expect(marker).toEqual({ id: 'all-zip', file: 'all.zip', extractedAt: expect.stringMatching(/^\d{4}-.*\.\d{3}Z$/) })
  expect(readFileSync(at('b.bin'), 'utf8')).toBe('mine')

  fileWrite(at('all.zip'), 'left over')
  // The marker and `a.bin` are enough to skip the download, and an archive left lying there is
  // still cleared away.
  expect(await ensure(['all.zip'], wanted)).toMatchObject({ downloaded: 0, extracted: 0 })
  expect(existsSync(at('all.zip'))).toBe(false)
  // `c.bin` is missing, so the archive is fetched again in spite of its marker. It does not hold
  // the file either, which gives a result with `success: false` and no exception.
  expect(await ensure(['all.zip'], [...wanted, { fileName: 'c.bin' }])).toEqual({
    success: false,
    downloaded: 1,
    extracted: 1,
    missingRequired: ['c.bin'],
    error: 'Missing required BIOS files: c.bin',
  })
})

test('an archive that an emulator reads as it is stays one', async () => {
  server.files = { '/NeoGeo.zip': await zipCreate({ rom: '' }) }
  const wanted = [{ fileName: 'x.zip', alternateNames: [' neogeo.ZIP'], noExtract: true, required: false }]
  // The alternate name fits although its case differs and it begins with a blank.
  expect(await ensure(['NeoGeo.zip'], wanted)).toMatchObject({ success: true, downloaded: 1, extracted: 0 })
  expect(readdirSync(folder)).toEqual(['NeoGeo.zip'])
})

test('a broken archive is fetched anew the next time, and no name leads out of the folder', async () => {
  server.files = { '/a.zip': 'broken' }
  await expect(ensure(['a.zip'])).rejects.toThrow()
  server.files = { '/a.zip': await zipCreate({ a: '' }) }
  // A count of 1 shows that the failed run left nothing that passes for a finished one.
  expect(await ensure(['a.zip'])).toMatchObject({ downloaded: 1, extracted: 1 })
  await expect(ensure(['../a.zip'])).rejects.toThrow('"../a.zip" leads out of the BIOS folder')
})
