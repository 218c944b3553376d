import { chmodSync, existsSync, symlinkSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { fileWrite, folderTemporary, testWithLinks } from '../../../tests/support/temporaryFiles'
import { biosFilesCheck } from '../biosFilesCheck'
import { folderAccessCheck, folderValidateForLibrary } from './folderChecks'
import { directoryFilesGet, directoryFoldersGet } from './folderListing'
import { fileDelete, folderDelete } from './pathDelete'
import { pathInside } from './pathInside'
import { isDeletable, isMacOSSystemFolder, isRootPath, isSystemFolder } from './protectedFolders'

let folder = ''
const at = (name: string) => join(folder, name)

beforeEach(() => {
  folder = folderTemporary()
})

function filesCreate(...names: string[]) {
  for (const name of names) fileWrite(at(name), name)
}

test.each<[NodeJS.Platform, string, string[], string[]]>([
  ['win32', 'root', ['D:', 'd:\\', ' C:/ '], ['D:\\Games\\', '\\\\nas\\roms']],
  ['darwin', 'root', ['/', '/Volumes/USB/'], ['/Volumes/USB/Roms', '/Volumes', '/Users/me']],
  ['linux', 'root', ['/', '', '//', '/media/user', '/mnt/games/'], ['/media/user/disk', '/home', '/mnt/games/snes']],
  [
    'win32',
    'system',
    ['D:\\Games\\Windows', 'D:\\$Temp', 'C:\\Program Files (x86)\\'],
    ['D:\\Games\\$Temp', 'D:\\Games'],
  ],
  ['darwin', 'system', ['/Applications/Emulators', '/usr', '/Volumes/USB/.Trashes'], ['/Users/me/Games', '/userdata']],
  [
    'linux',
    'system',
    ['/media/me/disk/lost+found', '/media/me/disk/.Trash-1000/', '/proc', '/sys/', '/home/../dev/shm', '/etc/games'],
    ['/home/me/trash', '/home/me/.Trash-x', '/etcetera', '/home/me/dev', '/usr/share/games'],
  ],
])('on %s, what is a %s folder', (platform, kind, yes, no) => {
  const check = kind === 'root' ? isRootPath : isSystemFolder
  expect(yes.filter((path) => !check(path, platform))).toEqual([])
  expect(no.filter((path) => check(path, platform))).toEqual([])
})

test('the library of a macOS account is a system folder', () => {
  expect(isMacOSSystemFolder('/Users/me/Library/Roms', '/Users/me')).toBe(true)
  expect(isMacOSSystemFolder('/Users/you/library/Roms', '/Users/me')).toBe(false)
})

// The temporary folder of macOS is one of the system.
test.skipIf(process.platform !== 'linux')('only a folder that can be read becomes a library folder', async () => {
  filesCreate('games/a.nes', 'file')
  symlinkSync(at('games'), at('link'))
  symlinkSync(at('nowhere'), at('dangling'))
  expect(await folderValidateForLibrary(at('link'))).toEqual({ valid: true })
  const errorOf = async (path: string) => (await folderValidateForLibrary(path)).error
  expect(await errorOf('/')).toBe('Cannot add a drive root as a library folder')
  expect(await errorOf(at('dangling'))).toBe('Folder does not exist')
  expect(await errorOf(at('file'))).toBe('Path is not a directory')
})

// The administrator may read and write everything.
test.skipIf(process.platform === 'win32' || process.getuid?.() === 0)('missing rights are told', async () => {
  filesCreate('games/a.nes')
  chmodSync(at('games'), 0o500)
  expect(await folderAccessCheck(at('games'))).toEqual({ accessible: true })
  const { error } = await folderAccessCheck(at('games'), true)
  chmodSync(at('games'), 0o700)
  expect(error).toBe('The folder or its symlink target is unavailable or does not allow read and write access')
})

test('a folder lists its folders and the files that are wanted, and nothing hidden', async () => {
  filesCreate('sub.d/x', 'A.NES', 'b.txt', 'plain', '.hidden', '.config/x')
  const names = async (extensions?: string[]) =>
    (await directoryFilesGet(folder, extensions)).map(({ name }) => name).sort()
  expect(await names()).toEqual(['A.NES', 'b.txt', 'plain', 'sub.d'])
  expect(await names(['nes'])).toEqual(['A.NES', 'sub.d'])
  expect(await directoryFilesGet(at('gone'))).toEqual([])
  expect(await directoryFoldersGet(folder)).toEqual([
    { name: 'sub.d', path: at('sub.d'), isDirectory: true, extension: '' },
  ])
  await expect(directoryFoldersGet(at('gone'))).rejects.toThrow('ENOENT')
})

testWithLinks('links are listed as files, and those to folders as folders, too', async () => {
  filesCreate('sub/x')
  symlinkSync(at('sub'), at('link'))
  symlinkSync(at('nowhere'), at('dangling'))
  const names = async (extensions?: string[]) =>
    (await directoryFilesGet(folder, extensions)).map(({ name }) => name).sort()
  expect(await names()).toEqual(['dangling', 'link', 'sub'])
  expect(await names(['nes'])).toEqual(['sub'])
  const folders = (await directoryFoldersGet(folder)).map(({ name, path }) => [name, path]).sort()
  expect(folders).toEqual(['link', 'sub'].map((name) => [name, at(name)]))
})

test('what is deleted is gone, but never a drive or the home folder', async () => {
  filesCreate('a/b/c', 'd')
  expect([await folderDelete(at('a')), await fileDelete(at('d')), await folderDelete(at('gone'))]).toEqual(
    Array(3).fill({ success: true }),
  )
  expect([existsSync(at('a')), existsSync(at('d'))]).toEqual([false, false])
  expect((await fileDelete(folder)).success).toBe(false)
})

test.each(['/', homedir(), join(homedir(), '..'), `${homedir()}/x/..`])('%s is not deleted', (path) => {
  expect(isDeletable(path)).toBe(false)
})

test.each([
  ['sub/a.bin', 'sub/a.bin'],
  ['..a', '..a'],
  ['sub/../../a', null],
  ['', null],
  ['/etc/passwd', null],
])('the name "%s" leads to %s in its folder', (name, expected) => {
  expect(pathInside(folder, name)).toBe(expected && at(expected))
})

test('BIOS files count under any of their names', async () => {
  filesCreate('bios/SCPH5501.bin', 'bios/scph5502.bin', 'bios/hdd/xbox_hdd.qcow2', 'bios/other/mcpx.bin')
  const check = await biosFilesCheck(at('bios'), 'PS1')
  expect(check).toMatchObject({ systemName: 'PlayStation 1', allRequiredFound: true, totalFound: 2, totalRequired: 1 })
  expect(check!.files.map(({ found, foundAs }) => [found, foundAs])).toEqual([
    [true, 'SCPH5501.bin'],
    [false, undefined],
    [true, undefined],
  ])
  const xbox = await biosFilesCheck(at('bios'), 'XBOX')
  expect(xbox!.files.map(({ foundAs }) => foundAs)).toEqual([undefined, undefined, 'hdd/xbox_hdd.qcow2'])
  expect(await biosFilesCheck(at('bios'), 'NES')).toBeNull()
})

test('a BIOS folder that is gone holds nothing, one without required files lacks nothing', async () => {
  expect(await biosFilesCheck(at('gone'), 'GBA')).toMatchObject({
    allRequiredFound: false,
    totalFound: 0,
    totalRequired: 0,
  })
  expect(await biosFilesCheck(folder, 'GBA')).toMatchObject({ allRequiredFound: true, totalFound: 0 })
})
