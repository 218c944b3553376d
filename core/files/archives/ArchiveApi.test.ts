import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { path7za } from '7zip-bin'
import { beforeEach, expect, test } from 'vitest'
import { fileWrite, folderTemporary, pathBelow, testWithLinks, wildcards } from '../../../tests/support/temporaryFiles'
import { zipCreate } from '../../../workers/testing/zipCreate'
import { storableNameOf } from '../folders/storableName'
import { ArchiveApi } from './ArchiveApi'
import { parseListOutput7z } from './parseListOutput7z'

const archives = new ArchiveApi()
let folder = ''
const at = (name: string) => join(folder, name)

beforeEach(() => {
  folder = folderTemporary()
})

function filesCreate(files: Record<string, string>) {
  for (const [name, content] of Object.entries(files)) fileWrite(at(name), content)
}

function filesRead(name: string): Record<string, string> {
  const names = readdirSync(at(name), { recursive: true, withFileTypes: true }).filter((entry) => !entry.isDirectory())
  return Object.fromEntries(
    names.map((entry) => {
      const path = join(entry.parentPath, entry.name)
      return [pathBelow(at(name), path), readFileSync(path, 'utf8')]
    }),
  )
}

const pack = (source: string, archive: string) =>
  new Promise<void>((resolve, reject) => {
    archives.pack7z(at(source), at(archive), (error) => (error ? reject(error) : resolve()))
  })

test.each(['zip', '7z'])('a folder of saves goes into a %s and comes back whole', async (type) => {
  const saves = `saves${wildcards}`
  const files = { [`${saves}/a/1.srm`]: 'one', [`${saves}/2.srm`]: '' }
  filesCreate({ ...files, 'savesXY/no.srm': 'no' })
  await pack(saves, `out.${type}`)
  const listing = (await archives.archiveEntriesGet(at(`out.${type}`)))!
  expect(archives.archiveRootFolderGet(listing)?.name?.replace('/', '')).toBe(saves)
  await archives.archiveExtract('id', at(`out.${type}`), at('back'))
  expect(filesRead('back')).toEqual(files)
})

testWithLinks('a folder of saves is packed with what its links lead to', async () => {
  filesCreate({ 'saves/1.srm': 'one', 'elsewhere/2.srm': 'two' })
  symlinkSync(at('elsewhere'), at('saves/linked'))
  for (const type of ['zip', '7z']) {
    await pack('saves', `out.${type}`)
    await archives.archiveExtract('id', at(`out.${type}`), at(type))
    expect(filesRead(type)).toEqual({ 'saves/1.srm': 'one', 'saves/linked/2.srm': 'two' })
  }
})

test('unpacking a zip reports its progress', async () => {
  writeFileSync(at('a.zip'), await zipCreate({ 'a.bin': Buffer.alloc(100_000, 1), 'b.bin': Buffer.alloc(100_000, 2) }))
  const seen: number[] = []
  const archives = new ArchiveApi()
  archives.on('extractionProgress', (id, percent) => id === 'mine' && seen.push(percent))
  await archives.archiveExtract('mine', at('a.zip'), at('out'))
  expect(seen.at(-1)).toBe(100)
  expect(seen).toContain(50)
  expect(seen).toEqual(seen.toSorted((one, other) => one - other))
})

/** The same bytes with another text of the same length in them. */
const altered = (bytes: Buffer, from: string, to: string) =>
  Buffer.from(bytes.toString('latin1').replaceAll(from, to), 'latin1')

test.each([
  {
    name: 'a damaged zip',
    file: 'a.zip',
    make: async () => (await zipCreate({ 'new.srm': 'new', 'old.srm': 'new' })).fill(0, 37, 40),
  },
  {
    name: 'a zip that ends too early',
    file: 'a.zip',
    make: async () => (await zipCreate({ 'old.srm': 'new' })).subarray(0, 60),
  },
  {
    name: 'a zip that leads out of the folder',
    file: 'a.zip',
    make: async () => altered(await zipCreate({ 'old.srm': 'new', 'up/evil': 'new' }), 'up/', '../'),
  },
  { name: 'a 7z archive that is none', file: 'a.7z', make: async () => Buffer.from('7z nonsense') },
])('$name fails and changes nothing', async ({ file, make }) => {
  filesCreate({ 'saves/old.srm': 'old' })
  writeFileSync(at(file), await make())
  await expect(archives.archiveExtract('id', at(file), at('saves'))).rejects.toThrow()
  expect(filesRead('.')).toEqual({ [file]: expect.any(String), 'saves/old.srm': 'old' })
})

test('a game can be named like a drive', async () => {
  writeFileSync(at('a.zip'), altered(await zipCreate({ 'X_ Part 2.srm': 'new', 'D_/evil': 'new' }), 'X_', 'X:'))
  await archives.archiveExtract('id', at('a.zip'), at('out'))
  expect(Object.keys(filesRead('out'))).toContain(storableNameOf('X: Part 2.srm'))
  writeFileSync(at('a.zip'), altered(readFileSync(at('a.zip')), 'D_', 'D:'))
  await expect(archives.archiveExtract('id', at('a.zip'), at('out'))).rejects.toThrow('D:/evil')
})

test.skipIf(process.platform === 'win32')('no archive writes through a link that another one brought', async () => {
  filesCreate({ 'outside/mine.txt': 'mine', 'two/way/mine.txt': 'theirs', 'one/file.txt': 'one' })
  symlinkSync(at('outside'), at('one/way'))
  for (const name of ['one', 'two']) {
    execFileSync(path7za, ['a', at(`${name}.7z`), '.'], { cwd: at(name) }) // keeps links as they are
    await archives.archiveExtract('id', at(`${name}.7z`), at('out'))
  }
  expect(filesRead('outside')).toEqual({ 'mine.txt': 'mine' })
  expect(filesRead('out')).toEqual({ 'file.txt': 'one', 'way/mine.txt': 'theirs' })
})

test('a listing keeps what 7-Zip said of each entry', () => {
  const output =
    'Path = a = b.txt\r\nSize = 3\r\nModified = 2026-01-02 03:04:05\r\nHost OS = Unix\r\n\r\nPath = c\r\nModified = \r\nAttributes = D_ drwxr-xr-x\r\n\r\n'
  expect(parseListOutput7z(output)).toEqual([
    { name: 'a = b.txt', size: '3', date: '2026-01-02', time: '03:04:05' },
    { name: 'c', attr: 'D_ drwxr-xr-x' },
  ])
})
