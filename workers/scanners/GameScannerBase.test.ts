import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { symlinkSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { GameScannerBase } from './GameScannerBase'

let library = ''
beforeEach(() => {
  library = folderTemporary()
})

function filesCreate(...names: string[]) {
  for (const name of names) fileWrite(join(library, name), name)
}

const md5Of = (content: string) => createHash('md5').update(content).digest('hex')

async function scan(code: SystemCodeType, validExtensions: string[] | undefined, folders = ['']) {
  const progress: string[] = []
  const found = await new GameScannerBase(
    { code, validExtensions } as never,
    folders.map((name, id) => ({ id: String(id), path: join(library, name) })),
    { onProgress: (current, total) => progress.push(`${current}/${total}`) },
  ).filesScan()
  return { found, progress, titles: found.map(({ title }) => title) }
}

test('the files of a system are found at any depth, those of a folder before those below it', async () => {
  filesCreate(
    'Star Quest (USA).sfc',
    'a/GAME.SFC',
    'a/.b/  Deep.Star  .sfc',
    'notes.txt',
    'sfc.zip.bak',
    'a/._GAME.SFC',
  )
  const { found, progress, titles } = await scan('SNES', ['sfc'])
  expect(titles).toEqual(['Star Quest (USA)', 'GAME', 'Deep.Star'])
  expect(progress).toEqual(['1/3', '2/3', '3/3'])
  expect(found[1]).toEqual({
    folderId: '0',
    path: join(library, 'a/GAME.SFC'),
    systemCode: 'SNES',
    title: 'GAME',
    catalogId: null,
    fileHash: md5Of('a/GAME.SFC'),
  })
})

test('folders keep their order, one that cannot be read costs only itself, and no extension means no game', async () => {
  filesCreate('one/1.iso', 'two/2.iso')
  const folders = ['two', 'missing', 'one', 'long'.repeat(99)]
  expect(
    (await scan('PS2', ['iso'], folders)).found.map(({ folderId, title, fileHash }) => [folderId, title, fileHash]),
  ).toEqual([
    ['0', '2', null],
    ['2', '1', null],
  ])
  expect(await scan('PS2', undefined, folders)).toMatchObject({ found: [], progress: [] })
})

test('a file belongs to the innermost of its folders', async () => {
  filesCreate('a.iso', 'one/b.iso', 'one/two/c.iso')
  const { found } = await scan('PS2', ['iso'], ['', 'one/two', 'one'])
  expect(found.map(({ folderId, title }) => [folderId, title])).toEqual([
    ['0', 'a'],
    ['1', 'c'],
    ['2', 'b'],
  ])
})

test.skipIf(process.platform === 'win32')('links to folders, pipes and broken zips stop nothing', async () => {
  filesCreate('game.nes', 'broken.zip', 'sub/other.nes')
  symlinkSync('..', join(library, 'sub/parent'))
  symlinkSync('../game.nes', join(library, 'sub/link.nes'))
  symlinkSync('.', join(library, 'sub/self.nes'))
  execFileSync('mkfifo', [join(library, 'pipe.nes')])
  const { found } = await scan('NES', ['nes', 'zip'])
  expect(Object.fromEntries(found.map(({ title, fileHash }) => [title, fileHash]))).toEqual({
    game: md5Of('game.nes'),
    broken: null,
    pipe: null,
    other: md5Of('sub/other.nes'),
    link: md5Of('game.nes'),
    self: null,
  })
})

test.skipIf(process.platform !== 'linux')('a name that is no text costs only its own file', async () => {
  filesCreate('game.sfc', '\ufffd.sfc')
  writeFileSync(Buffer.concat([Buffer.from(join(library, 'broken ')), Buffer.of(0xe9), Buffer.from('.sfc')]), 'x')
  expect((await scan('SNES', ['sfc'])).titles.sort()).toEqual(['game', '\ufffd'])
})

test('the tags of a name are taken off', () => {
  const scanner = new GameScannerBase({ code: 'NES' } as never, [])
  expect(scanner._fileNameClean('Star Quest (USA) [!]')).toBe('Star Quest')
  expect(scanner._fileNameClean('A (b (c) d)')).toBe('A  d)')
})
