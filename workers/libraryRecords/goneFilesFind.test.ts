/*
 * Checks `goneFilesFind` against a saved table of seen disks and a made-up disk reader. The search
 * only reads that table, so the calls do not influence each other.
 */
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { goneFilesFind } from './goneFilesFind'
import { seenDisksSave } from './seenDisks'

test('a file is gone when its disk is there without it, wherever the disk is now', async () => {
  const root = folderTemporary()
  const seenDisksPath = join(root, 'SNES.json')
  const files = ['lib/there.sfc', 'lib/gone.sfc', 'disk/a.sfc', 'never seen.sfc'].map((path) => ({
    id: path,
    path: join(root, path),
  }))
  const [there, gone, onDisk] = files.map(({ path }) => path) as [string, string, string]
  fileWrite(there)
  fileWrite(join(root, 'disk 1/b.sfc'))
  // `never seen.sfc` is left out on purpose: it is missing, but without a noted disk it must not
  // be answered.
  seenDisksSave(seenDisksPath, new Map([there, gone].map((path) => [path, 'system'])).set(onDisk, 'usb'))
  const find = (disks: Record<string, string>, foldersFound: string[] = []) => {
    const input = { system: { code: 'SNES', validExtensions: [] } as never, files, foldersFound, seenDisksPath }
    // Folders that are not named in `disks` lie on the disk `system`, even the root, whose short
    // path is empty.
    return goneFilesFind(input, () => (path) => disks[path.slice(root.length + 1)] ?? 'system')
  }

  expect(await find({})).toEqual(['lib/gone.sfc'])
  expect(await find({ lib: 'another' })).toEqual([])
  // Plugged in again, the disk got another folder or drive letter.
  expect(await find({ 'disk 1': 'usb' }, [join(root, 'disk 1')])).toEqual(['lib/gone.sfc', 'disk/a.sfc'])
})
