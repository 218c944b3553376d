import { mkdirSync, mkdtempSync, rmSync, symlinkSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import type { UserFile } from '../../common/records'
import { zipMake } from '../testing/zipMake'
import { deletedFilesFind } from './deletedFilesFind'

let root = ''
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'vantor-deleted-'))
})
afterEach(() => rmSync(root, { recursive: true }))

function fileWrite(path: string, content: string | Buffer = '') {
  mkdirSync(dirname(join(root, path)), { recursive: true })
  writeFileSync(join(root, path), content)
}

/** Paths are below the test's folder; the library folder of a record is its first part. */
async function deletedOf(paths: string[], code: SystemCodeType = 'SNES', changes: Partial<UserFile> = {}) {
  const userFiles = paths.map(
    (path) => ({ folderId: path.split('/')[0], path: join(root, path), source: 'WORKER_SCAN', ...changes }) as UserFile,
  )
  const folders = ['lib', 'emptied', 'unmounted', 'renamed'].map((id) => ({ id, path: join(root, id) }))
  const system = { code, validExtensions: ['zip', '7z'] }
  const mountTables = { wanted: join(root, 'fstab'), mounted: join(root, 'mounts') }
  const deleted = await deletedFilesFind({ system, folders, userFiles }, mountTables)
  return deleted.map(({ path }) => path.slice(root.length + 1))
}

test('only files that are surely gone are deleted', async () => {
  fileWrite('lib/there.sfc')
  mkdirSync(join(root, 'lib/game folder'))
  symlinkSync(join(root, 'unplugged/link.sfc'), join(root, 'lib/link.sfc'))
  mkdirSync(join(root, 'unmounted'))
  mkdirSync(join(root, 'emptied'))
  const soon = new Date(Date.now() + 1000)
  utimesSync(join(root, 'emptied'), soon, soon)
  const kept = ['lib/there.sfc', 'lib/game folder', 'lib/link.sfc', 'unmounted/a.sfc', 'renamed/b.sfc', 'unknown/c.sfc']
  const gone = ['lib/gone.sfc', 'lib/sub/gone.sfc', 'lib/there.sfc/gone.sfc', 'emptied/gone.sfc']
  expect(await deletedOf([...kept, ...gone])).toEqual(gone)
  expect(await deletedOf(gone, 'SNES', { source: 'MANUAL' })).toEqual([])
  expect(await deletedOf(['lib/x'], 'PC', { path: ' STEAM://400' })).toEqual([])
})

test.skipIf(process.platform === 'win32')('what lies on a disk that is not mounted now is there', async () => {
  fileWrite('lib/another disk/leftover')
  fileWrite('fstab', `#dev ${root}/lib\nUUID=1 ${root}/lib/another\\040disk/ ext4\nUUID=2\t${root}/lib/here ext4 0 2`)
  fileWrite('mounts', `/dev/sdb ${root}/lib/here ext4 rw 0 0`)
  const [kept, gone] = [['lib/another disk/a.sfc'], ['lib/here/b.sfc', 'lib/another disk b/c.sfc']]
  expect(await deletedOf([...kept, ...gone])).toEqual(gone)
})

test('a Steam game is gone when its library is there without it', async () => {
  fileWrite('disk/steamapps/libraryfolders.vdf')
  const paths = ['disk/steamapps/common/Star Quest', 'away/steamapps/common/Star Quest 2']
  expect(await deletedOf(paths, 'PC', { folderId: 'STEAM' })).toEqual(paths.slice(0, 1))
})

test('a MAME set is there as long as an archive of its folder holds it', async () => {
  fileWrite('lib/starq.zip', await zipMake({ 'starqj/rom.bin': 'x', 'starqu/rom.bin': 'x' }))
  fileWrite('lib/packed.7z', 'no zip')
  fileWrite('lib/notes.txt')
  const kept = ['lib/starq.zip', 'lib/starqj.zip', 'lib/starqu.zip', 'lib/packed.zip']
  const gone = ['lib/starqx.zip', 'lib/notes.zip', 'lib/sub/starqj.zip']
  expect(await deletedOf([...kept, ...gone], 'MAME')).toEqual(gone)
})
