/*
 * Plays through which missing files `deletedFilesFind` may report, with real files in a temporary
 * folder and simulated disks. `deletedOf` turns short paths into records, runs the search and
 * turns the answer back into short paths. The variable `plugged` decides which disk `diskIdGet`
 * sees at `lib/disk`. Each test gets a new folder, but calls within one test share the file of
 * seen disks, so their order matters.
 */
import { mkdirSync, rmSync, symlinkSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import type { UserFile } from '../../common/records'
import { fileWrite, folderTemporary, pathBelow } from '../../tests/support/temporaryFiles'
import { zipCreate } from '../testing/zipCreate'
import { deletedFilesFind } from './deletedFilesFind'
import { renamedPathGet } from './pathIsGone'

let root = ''
/** The id of the disk that is mounted at `lib/disk`; empty without one. */
let plugged = ''
beforeEach(() => {
  root = folderTemporary()
  plugged = ''
})
/**
 * The added slash lets `lib/disk` itself match, but not a neighbour such as `lib/disk 2`.
 */
const diskIdGet = (path: string) =>
  plugged && `${pathBelow(root, path)}/`.startsWith('lib/disk/') ? plugged : 'system disk'

const at = (path: string) => join(root, path)

/** Paths are below the test's folder; the library folder of a record is its first part. */
async function deletedOf(paths: string[], code: SystemCodeType = 'SNES', changes: Partial<UserFile> = {}) {
  // The changes are spread last, so a test can replace even the path and the folder id.
  const userFiles = paths.map(
    (path) => ({ folderId: path.split('/')[0], path: at(path), source: 'WORKER_SCAN', ...changes }) as UserFile,
  )
  const folders = ['lib', 'emptied', 'unmounted', 'renamed'].map((id) => ({ id, path: at(id) }))
  const system = { code, validExtensions: ['zip', '7z'] }
  // Most tests write neither table; a table that cannot be read counts as empty, so no mount point
  // is away.
  const computer = { diskIdReaderCreate: () => diskIdGet, mountTables: { wanted: at('fstab'), mounted: at('mounts') } }
  // What one call notes about disks is read by the next call of the same test.
  const input = { system, folders, userFiles, seenDisksPath: at('seen/SNES.json') }
  const deleted = await deletedFilesFind(input, computer)
  return deleted.map(({ path }) => pathBelow(root, path))
}

test('only files that are surely gone are deleted', async () => {
  fileWrite(at('lib/there.sfc'))
  mkdirSync(at('lib/game folder'))
  mkdirSync(at('unmounted'))
  // The last three stay for different reasons: `unmounted` is empty and looks like a mount point,
  // `renamed` does not exist, and `unknown` is no library folder.
  const kept = ['lib/there.sfc', 'lib/game folder', 'unmounted/a.sfc', 'renamed/b.sfc', 'unknown/c.sfc']
  // The last path leads through a file, which gives ENOTDIR instead of ENOENT.
  const gone = ['lib/gone.sfc', 'lib/sub/gone.sfc', 'lib/there.sfc/gone.sfc']
  expect(await deletedOf([...kept, ...gone])).toEqual(gone)
  expect(await deletedOf(gone, 'SNES', { source: 'MANUAL' })).toEqual([])
  expect(await deletedOf(['lib/x'], 'PC', { path: ' STEAM://400' })).toEqual([])
})

test.skipIf(process.platform === 'linux')(
  'a name in another letter case is gone once the new one is known',
  async () => {
    fileWrite(at('lib/hero.sfc'))
    expect(renamedPathGet(at('lib/Hero.sfc'))).toBe(at('lib/hero.sfc'))
    expect(renamedPathGet(at('LIB/hero.sfc'))).toBe(null)
    // A single record keeps its old name; only a second one with the same name in lower case makes
    // the search ask for the real name.
    expect(await deletedOf(['lib/Hero.sfc'])).toEqual([])
    expect(await deletedOf(['lib/Hero.sfc', 'lib/hero.sfc'])).toEqual(['lib/Hero.sfc'])
  },
)

test('a file is deleted only from the disk on which it lay', async () => {
  const records = ['lib/a.sfc', 'lib/disk/b.sfc', 'lib/disk/sub/c.sfc', 'lib/disk/d.sfc']
  const put = (disk: string, ...paths: string[]) => {
    rmSync(at('lib/disk'), { recursive: true, force: true })
    plugged = disk
    for (const path of paths) fileWrite(at(path))
  }
  put('disk 1', 'lib/a.sfc', 'lib/disk/b.sfc', 'lib/disk/sub/c.sfc')
  // Nothing is missing yet. This call notes `a.sfc` on the system disk and the other two on disk
  // 1.
  expect(await deletedOf(records.slice(0, 3))).toEqual([])
  put('')
  // Without `lib/disk`, the nearest folder is `lib` on the system disk, which is not the disk 1
  // noted for `b.sfc` and `c.sfc`.
  expect(await deletedOf(records.slice(0, 3))).toEqual([])
  put('disk 2', 'lib/disk/d.sfc')
  expect(await deletedOf(records)).toEqual([])
  put('disk 2')
  mkdirSync(at('lib/disk'))
  // `d.sfc` was noted on disk 2, so the matching disk decides, and the new empty folder is not
  // examined as a mount point. The files of disk 1 stay.
  expect(await deletedOf(records)).toEqual(['lib/disk/d.sfc'])
  put('disk 1', 'lib/disk/b.sfc')
  rmSync(at('lib/a.sfc'))
  expect(await deletedOf(records.slice(0, 3))).toEqual(['lib/a.sfc', 'lib/disk/sub/c.sfc'])
})

test('files that were never seen are deleted only from a disk that is known', async () => {
  fileWrite(at('lib/disk/other.sfc'))
  plugged = 'disk 2'
  // Nothing was noted on disk 2 so far, so only the system disk, which holds the program's folder,
  // is known.
  expect(await deletedOf(['lib/disk/a.sfc', 'lib/b.sfc'])).toEqual(['lib/b.sfc'])
  // `other.sfc` exists and is noted first, which makes disk 2 known before `a.sfc` is judged.
  expect(await deletedOf(['lib/disk/a.sfc', 'lib/disk/other.sfc'])).toEqual(['lib/disk/a.sfc'])
})

test.skipIf(process.platform === 'win32')('what lies on a disk that is not mounted now is there', async () => {
  // The leftover keeps the folder from being empty, so only the mount table can tell that its disk
  // is away.
  fileWrite(at('lib/another disk/leftover'))
  symlinkSync(at('unplugged/link.sfc'), at('lib/link.sfc'))
  // The lines try a comment, a blank written as `\040`, a closing slash and a tab. If the comment
  // counted, all of `lib` would be away and nothing deleted.
  fileWrite(
    at('fstab'),
    `#dev ${root}/lib\nUUID=1 ${root}/lib/another\\040disk/ ext4\nUUID=2\t${root}/lib/here ext4 0 2`,
  )
  fileWrite(at('mounts'), `/dev/sdb ${root}/lib/here ext4 rw 0 0`)
  const [kept, gone] = [
    ['lib/another disk/a.sfc', 'lib/link.sfc'],
    ['lib/here/b.sfc', 'lib/another disk b/c.sfc'],
  ]
  expect(await deletedOf([...kept, ...gone])).toEqual(gone)
})

test('files are gone from a folder that was emptied after it was made', async () => {
  mkdirSync(at('emptied'))
  expect(await deletedOf(['emptied/gone.sfc'])).toEqual([])
  const soon = new Date(Date.now() + 1000)
  // A change time later than the creation time shows that the folder was in use, so it is no bare
  // mount point.
  utimesSync(at('emptied'), soon, soon)
  expect(await deletedOf(['emptied/gone.sfc'])).toEqual(['emptied/gone.sfc'])
})

test('a Steam game is gone when its library is there without it', async () => {
  fileWrite(at('disk/steamapps/libraryfolders.vdf'))
  // The library of a Steam game is found two folders above it. `disk/steamapps` exists,
  // `away/steamapps` does not.
  const paths = ['disk/steamapps/common/Star Quest', 'away/steamapps/common/Star Quest 2']
  expect(await deletedOf(paths, 'PC', { folderId: 'STEAM' })).toEqual(paths.slice(0, 1))
})

test('a MAME set is there as long as an archive of its folder holds it', async () => {
  fileWrite(at('lib/starq.zip'), await zipCreate({ 'starqj/rom.bin': 'x', 'starqu/rom.bin': 'x' }))
  fileWrite(at('lib/packed.7z'), 'no zip')
  fileWrite(at('lib/notes.txt'))
  const kept = ['lib/starq.zip', 'lib/starqj.zip', 'lib/starqu.zip', 'lib/packed.zip']
  // No archive holds `starqx`, `notes.txt` has none of the valid extensions, and the archive with
  // `starqj` lies in another folder than `sub`.
  const gone = ['lib/starqx.zip', 'lib/notes.zip', 'lib/sub/starqj.zip']
  expect(await deletedOf([...kept, ...gone], 'MAME')).toEqual(gone)
})
