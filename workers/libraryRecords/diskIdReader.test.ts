/*
 * Checks the disk ids of the running computer first, then the two parsers on fixed text, so that
 * the Linux and macOS tables are tested on every system.
 */
import { existsSync } from 'node:fs'
import { expect, test } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { deviceParse, diskIdReaderCreate, mountOf, mountsParse } from './diskIdReader'

test('a disk keeps its id, and another one has another', () => {
  const folder = folderTemporary()
  const id = diskIdReaderCreate()(folder)
  expect(id).not.toBe('')
  expect(diskIdReaderCreate()(folderTemporary())).toBe(id)
  // On Linux, `/proc` is a mount of its own.
  if (existsSync('/proc/self')) expect(diskIdReaderCreate()('/proc/self')).not.toBe(id)
  // A path that does not exist makes the reader throw inside, which is answered with an empty id.
  expect(diskIdReaderCreate()(`${folder}/nothing`)).toBe('')
})

test('a folder lies on what was mounted innermost and last', () => {
  const mounts = mountsParse(
    [
      '27 1 254:0 / / rw,relatime shared:1 - ext4 /dev/sda1 rw',
      '45 27 8:16 / /media/My\\040Disk rw shared:2 master:1 - vfat /dev/sdb1 rw',
      '46 27 0:40 /@games /roms rw - btrfs /dev/sdc1 rw,subvol=/@games',
      '47 46 0:50 / /roms rw - nfs4 nas:/roms rw',
      '',
    ].join('\n'),
  )
  const sourceOf = (path: string) => mountOf(path, mounts)?.source
  const paths = ['/media/My Disk/a', '/media/My Disk 2', '/roms', '/']
  // `/media/My Disk 2` only begins like the mount and falls back to `/`. Both `/roms` mounts are
  // equally long, so the later one wins.
  expect(paths.map(sourceOf)).toEqual(['/dev/sdb1', '/dev/sda1', 'nas:/roms', '/dev/sda1'])
  expect(mounts[2]).toMatchObject({ root: '/@games' })
})

test('macOS tells the device of a folder in a table', () => {
  const head = 'Filesystem 512-blocks Used Available Capacity Mounted on\n'
  expect(deviceParse(`${head}/dev/disk4s1 1024 512 512 50% /Volumes/My Disk\n`)).toBe('/dev/disk4s1')
  expect(deviceParse(`${head}//me@nas/My Games 1024 512 512 50% /Volumes/My Games\n`)).toBe('//me@nas/My Games')
  expect(deviceParse('')).toBe('')
})
