/*
 * Tests installing and removing emulators and cores from end to end, with a local file server,
 * real archives and a temporary folder that is new for each test. `emulatorInstall` and
 * `coreInstall` build the input of a job and run it; the tests then compare the files on disk,
 * mostly through `filesIn`, with what should be there. Everything lies below `folder`: emulators,
 * cores, and in `data` the notes about which files were installed. A listing of the whole folder
 * thus also shows work folders that were left behind.
 */
import { execFileSync } from 'node:child_process'
import { chmodSync, existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { homedir } from 'node:os'
import { delimiter, join } from 'node:path'
import { path7za } from '7zip-bin'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { InstalledFiles } from '../../core/install/InstalledFiles'
import { fileServer } from '../../tests/support/fileServer'
import { fileWrite, folderTemporary, pathBelow } from '../../tests/support/temporaryFiles'
import type { CoreInstallInput, EmulatorInstallInput } from '../protocol/WorkerJobs'
import { zipCreate } from '../testing/zipCreate'
import { corePackageInstall } from './corePackageInstall'
import { emulatorPackageInstall } from './emulatorPackageInstall'
import { coreFilesRemove, emulatorFolderRemove } from './filesRemove'

const server = fileServer()
let folder = ''
const at = (name: string) => join(folder, name)

beforeEach(() => {
  folder = folderTemporary()
})
afterEach(() => {
  // The mocked `process.platform` and the changed `PATH` would otherwise reach the tests that
  // follow.
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

/**
 * Lists files and links at any depth, but no folders. A missing folder gives `null`, which differs
 * from an empty one. Sorting makes the result independent of the order on disk.
 */
const filesIn = (name: string) =>
  existsSync(at(name))
    ? readdirSync(at(name), { recursive: true, withFileTypes: true })
        .filter((entry) => !entry.isDirectory())
        .map((entry) => pathBelow(at(name), join(entry.parentPath, entry.name)))
        .sort()
    : null

function sevenZipCreate(files: Record<string, string>): Buffer {
  const source = folderTemporary()
  for (const [name, content] of Object.entries(files)) fileWrite(join(source, name), content)
  chmodSync(path7za, 0o755)
  // With `source` as the working folder the names stay relative, so the archive holds `emu` and
  // not the path of the temporary folder.
  execFileSync(path7za, ['a', join(source, 'made.7z'), ...Object.keys(files)], { cwd: source })
  return readFileSync(join(source, 'made.7z'))
}

/**
 * Program and data share one folder here. `changes` comes last, so a test can replace any default,
 * also the address.
 */
function emulatorInstall(address: string, changes: Partial<EmulatorInstallInput['emulator']> = {}) {
  const emulator = {
    id: 'e',
    os: 'LINUX',
    title: 'Emu',
    path: 'emu',
    exe: 'emu',
    version: '1',
    packageFileUrl: server.urlOf(address),
    ...changes,
  } as const
  return emulatorPackageInstall({ emulator, pathBase: at('emulators/emu/1'), pathData: at('emulators/emu/1') })
}

/**
 * The mask drops the bits for the file type: 0o100755 becomes 0o755.
 */
const isRunnable = (path: string) => (statSync(path).mode & 0o777) === 0o755

test.each([
  ['a zip', '/emu.zip?sign=a/b', () => zipCreate({ emu: 'program', 'data/x': '' }), 'emu', ['data/x', 'emu']],
  ['a 7z archive', '/EMU.7Z', async () => sevenZipCreate({ emu: 'program' }), 'emu', ['emu']],
  [
    'a zip with one folder in it',
    '/emu.zip',
    () => zipCreate({ 'emu/emu': 'program', 'emu/x/y': '' }),
    'emu',
    ['emu', 'x/y'],
  ],
  ['the program itself', '/emu?name=other.zip', async () => 'program', 'emu', ['emu']],
  ['a program with a name', '/emu%20%231%25', async () => 'program', 'emu #1%', ['emu #1%']],
])('an emulator comes as %s', async (_what, address, packageCreate, program, files) => {
  // The server knows files by their path alone, while the install gets the full address.
  // `/emu?name=other.zip` must thus be taken for a plain program, in spite of the ending in its
  // query.
  server.files = { [address.split('?')[0]]: await packageCreate() }
  await emulatorInstall(address, { exe: program })
  expect(filesIn('emulators/emu/1')).toEqual(files)
  expect(readFileSync(at(`emulators/emu/1/${program}`), 'utf8')).toBe('program')
  if (process.platform !== 'win32') expect(isRunnable(at(`emulators/emu/1/${program}`))).toBe(true)
})

test.each([
  ['is refused', '/gone.zip', '403'],
  ['breaks off', '/cut/emu.zip', 'The download broke off.'],
  ['is damaged', '/emu.zip', 'emu.zip could not be unpacked'],
  ['is the sign-in page of a network', '/page/emu', 'A web page came in place of the file'],
  ['is empty', '/empty/emu', 'The downloaded file is empty'],
  ['is a disk image', '/emu.dmg', 'RetroArch .dmg packages can only be installed on macOS.'],
])('an install whose package %s leaves nothing behind, and an emulator that is there as it was', async (...row) => {
  const [, address, message] = row
  server.files = { '/emu.zip': 'no archive', '/emu.dmg': 'no image', '/page/emu': '<html>Sign in', '/empty/emu': '' }
  // The disk image has to be refused on a Mac, too, where `hdiutil` would otherwise be called.
  vi.spyOn(process, 'platform', 'get').mockReturnValue('linux')
  await expect(emulatorInstall(address)).rejects.toThrow(message)
  // Not even `emulators/emu/1` may remain, as the failed install has created these folders itself.
  expect(readdirSync(folder)).toEqual([])
  fileWrite(at('emulators/emu/1/emu'), 'old')
  await expect(emulatorInstall(address)).rejects.toThrow(message)
  // This time the folder was there before, so it stays with the old program, and only the work
  // folder goes.
  expect(filesIn('.')).toEqual(['emulators/emu/1/emu'])
})

test('an install that was killed is made good by the next one', async () => {
  // These are the traces of three moments: during the download, after it, and while unpacking.
  // None of them may be used again or end up beside the program.
  for (const name of ['package/emu.zip.part', 'package/emu.zip', 'content/half'])
    fileWrite(at(`emulators/emu/1/.installing/${name}`), 'half')
  server.files = { '/emu.zip': await zipCreate({ emu: 'program' }) }
  await emulatorInstall('/emu.zip')
  expect(filesIn('.')).toEqual(['emulators/emu/1/emu'])
})

test('a package comes over no plain connection, wherever the server redirects', async () => {
  const plain = new URL('http://emu.example/emu')
  await expect(emulatorInstall('', { packageFileUrl: plain.href })).rejects.toThrow('secure connection')
  // A `URL` in place of content makes the server redirect. The first two addresses are allowed, so
  // the refusal shows that each further one is checked as well.
  server.files = { '/emu': new URL(server.urlOf('/next')), '/next': plain }
  await expect(emulatorInstall('/emu')).rejects.toThrow('secure connection')
  server.files['/next'] = 'program'
  await emulatorInstall('/emu')
  // The program is named after the address that was asked for, not after `/next`, where it came
  // from.
  expect(filesIn('.')).toEqual(['emulators/emu/1/emu'])
})

test('without an install folder nothing is downloaded; no program outside of it gets the right to run', async () => {
  const emulator = { packageFileUrl: server.urlOf('/emu') } as EmulatorInstallInput['emulator']
  await expect(emulatorPackageInstall({ emulator, pathBase: null, pathData: null })).rejects.toThrow('(pathBase)')
  // The missing folder is noticed before any request is made.
  expect(server.asked).toEqual([])
  server.files = { '/emu': 'program' }
  const outside = fileWrite(at('emulators/outside'))
  // Without the right to run at the start, a wrong `chmod` would show.
  chmodSync(outside, 0o600)
  // Seen from `emulators/emu/1`, this name leads to `emulators/outside`. The install itself
  // succeeds, and the program is merely not found.
  await emulatorInstall('/emu', { exe: '../../outside' })
  expect(isRunnable(outside)).toBe(false)
})

// A stand-in for `hdiutil`: the image's volume is a folder beside it, and each call is noted.
test.skipIf(process.platform === 'win32')('RetroArch is copied out of its disk image on macOS', async () => {
  // The script tells its calls apart by the first and third argument. A plain `detach` has no
  // third one and fails, which forces the second try with `-force`. That one deletes the mount
  // folder together with the volume.
  const hdiutil = fileWrite(
    at('bin/hdiutil'),
    `#!/bin/sh
echo "$@" >> ${at('calls')}
case "$1 $3" in
  "attach -nobrowse") mkdir -p "$5/RetroArch.app/Versions/A" && echo new > "$5/RetroArch.app/Versions/A/program" &&
    ln -s A "$5/RetroArch.app/Versions/Current" ;;
  "detach ") exit 1 ;;
  "detach -force") rm -r "$2" ;;
esac`,
  )
  chmodSync(hdiutil, 0o755)
  vi.stubEnv('PATH', at('bin') + delimiter + process.env.PATH)
  vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin')
  server.files = { '/ra.dmg': 'image' }
  const base = 'emulators/emu/1'
  // A file of the old bundle, which must not survive among the new ones.
  fileWrite(at(`${base}/RetroArch.app/old`))
  await emulatorInstall('/ra.dmg', { exe: 'RetroArch.app' })
  // `Current` is listed as a single entry because it is still a link. It has to keep its relative
  // target `A`: a path into the volume would lead nowhere after detaching.
  expect(filesIn(base)).toEqual(['RetroArch.app/Versions/A/program', 'RetroArch.app/Versions/Current'])
  expect(readFileSync(at(`${base}/RetroArch.app/Versions/Current/program`), 'utf8')).toBe('new\n')
  const mount = at(`${base}/.dmg-mount-emulatorInstall`)
  // The last, empty entry comes from the line break after the third call.
  expect(readFileSync(at('calls'), 'utf8').split('\n')).toEqual([
    `attach -readonly -nobrowse -mountpoint ${mount} ${at(`${base}/.installing/package/ra.dmg`)}`,
    `detach ${mount}`,
    `detach ${mount} -force`,
    '',
  ])
})

/**
 * Made anew for each use with the same data folder, as installing and removing do, so a note made
 * by a test counts for the next job.
 */
const installed = () => new InstalledFiles(at('data'))

function coreInstall(address: string, core: string, os: 'LINUX' | 'WEB' = 'LINUX') {
  const input = { id: 'c', os, core, packageFileUrl: server.urlOf(address) } as CoreInstallInput['core']
  return corePackageInstall({ core: input, coresPath: at('cores'), userDataFolder: at('data') })
}

const WEB = { 'a.wasm': '', 'a.js': '' }

test.each([
  ['a core', { 'x.so': 'new', 'x.info': '' }, 'x.so', 'LINUX', 'x.so'],
  ['the only web core', WEB, 'other', 'WEB', 'a.wasm'],
  ['the web core of that name', { ...WEB, 'in/B.wasm': '', 'in/B.js': '' }, 'b.wasm', 'WEB', 'in/B.wasm'],
] as const)('%s is installed', async (_what, files, core, os, expected) => {
  // The address has no ending, so the zip has to be recognised by its first bytes.
  server.files = { '/package': await zipCreate(files) }
  fileWrite(at('cores/x.so'), 'old')
  // With this note the old core counts as installed by Vantor and may be replaced. Without it, the
  // first case would report a foreign core.
  await installed().note(at('cores/x.so'))
  expect(await coreInstall('/package', core, os)).toEqual({ corePath: at(`cores/${expected}`), isForeign: false })
  // `x.so` is there in every case, but the first package holds it as well. The set keeps it from
  // being expected twice.
  expect(filesIn('cores')).toEqual([...new Set([...Object.keys(files), 'x.so'])].sort())
  expect(readFileSync(at('cores/x.so'), 'utf8')).toBe('x.so' in files ? 'new' : 'old')
})

test.each([
  ['without the core', { 'y.so': '' }, 'x.so', 'LINUX', 'Installed core file not found after extraction: '],
  ['whose core lies elsewhere', { 'y.so': '' }, '../cores/x.so', 'LINUX', 'Installed core file not found'],
  ['without a module', { 'a.js': '' }, 'a.wasm', 'WEB', 'No ".wasm" core file found in WEB core package for c'],
  ['with two modules', { ...WEB, 'b.wasm': '' }, 'c', 'WEB', 'Multiple ".wasm" files found and no unique match for'],
  ['without a script', { 'a.wasm': '' }, 'a.wasm', 'WEB', 'Installed core JS file not found after extraction: '],
] as const)('a package %s leaves the cores that are there', async (_what, files, core, os, message) => {
  server.files = { '/package.zip': await zipCreate(files) }
  fileWrite(at('cores/x.so'), 'old')
  await expect(coreInstall('/package.zip', core, os)).rejects.toThrow(message)
  // The check fails before anything is moved, so not even the files that are fine, such as `y.so`,
  // arrive.
  expect(filesIn('cores')).toEqual(['x.so'])
})

test('a core that Vantor has not put there, or that was replaced since, is neither replaced nor deleted', async () => {
  const remove = () => coreFilesRemove({ corePath: at('cores/x.so'), coreOs: 'LINUX', userDataFolder: at('data') })
  const install = async (core: string) => {
    server.files = { '/package.zip': await zipCreate({ 'x.so': core, 'x.info': 'new' }) }
    return (await coreInstall('/package.zip', 'x.so')).isForeign
  }
  const contentGet = (name = 'x.so') => readFileSync(at(`cores/${name}`), 'utf8')
  fileWrite(at('cores/x.so'), 'mine')
  fileWrite(at('cores/x.info'), 'mine')
  // The array is worked through from left to right, so the contents are read after both jobs.
  // Installing and removing each report the foreign core and leave it alone.
  expect([await install('1'), await remove(), contentGet(), contentGet('x.info')]).toEqual([
    true,
    { isForeign: true },
    'mine',
    'mine',
  ])
  rmSync(at('cores/x.so'))
  // With the player's core gone, the first install notes its own, and the second may therefore
  // replace it.
  expect([await install('1'), await install('2'), contentGet()]).toEqual([false, false, '2'])
  // The emulator has updated it by itself.
  fileWrite(at('cores/x.so'), '3')
  // The path was noted, but the file there is no longer the one that was installed, so it counts
  // as foreign again.
  expect([await install('2'), await remove(), contentGet()]).toEqual([true, { isForeign: true }, '3'])
})

test('a core goes with its other part and nothing else, an emulator with its folder', async () => {
  for (const name of ['a.wasm', 'a.js', 'b.so', 'b.js', 'mine.so', 'emu/x/y']) fileWrite(at(name))
  // `b.js` and `mine.so` get no note. The first lies beside a core that has no second part, the
  // second stands for a core of the player.
  for (const name of ['a.wasm', 'a.js', 'b.so']) await installed().note(at(name))
  const coreRemove = (name: string, coreOs: string) =>
    coreFilesRemove({ corePath: at(name), coreOs, userDataFolder: at('data') })
  // Naming the script removes the module, too, and the system's name may be in small letters.
  expect(await coreRemove('a.js', 'web')).toEqual({ isForeign: false })
  expect(await coreRemove('b.so', 'LINUX')).toEqual({ isForeign: false })
  expect(await coreRemove('mine.so', 'LINUX')).toEqual({ isForeign: true })
  // The notes lie in `data` and would otherwise appear in the listing.
  rmSync(at('data'), { recursive: true })
  expect(filesIn('.')).toEqual(['b.js', 'emu/x/y', 'mine.so'])
  await emulatorFolderRemove(at('emu'))
  // The second call finds no folder and still succeeds.
  await emulatorFolderRemove(at('emu'))
  expect(filesIn('.')).toEqual(['b.js', 'mine.so'])
  await expect(emulatorFolderRemove(homedir())).rejects.toThrow('does not delete')
})
