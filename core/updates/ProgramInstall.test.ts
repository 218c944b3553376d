/*
 * Tests the install with real folders, a real `tar` and real Node processes. Each test writes
 * small programs that note their start in a file, lets `ProgramInstall` hand over to the separate
 * process, and then polls that file and the folders for the result. Only the logger and the
 * process object that owns the install are replaced, so that "exit" can be emitted without ending
 * the test run.
 */
import { execFileSync } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { build, type Rollup } from 'vite'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { ProgramInstall } from './ProgramInstall'
import { versionCompare } from './versionCompare'

let handOverScript = ''
// The hand-over runs as a script of its own beside the program's main file, so it is bundled once
// here and written into each test program.
beforeAll(async () => {
  const ssr = fileURLToPath(new URL('updateHandOverMain.ts', import.meta.url))
  const { output } = (await build({
    configFile: false,
    logLevel: 'warn',
    build: { write: false, ssr },
  })) as Rollup.RollupOutput
  handOverScript = output[0].code
})

let folder = ''
beforeEach(() => {
  // The temporary folder may be reached through a symbolic link, while `process.cwd()` in a
  // started program gives the real path. Without this the comparison of working folders could
  // fail.
  folder = realpathSync(folderTemporary())
  mkdirSync(join(folder, 'updates'))
})

const programFolder = () => join(folder, 'vantor')
const mainOf = (program: string) => join(program, 'build/program/core.js')
/**
 * Starts are appended in order, each with a space at its end. An old version started after a new
 * one gives 'new --hidden old --hidden '.
 */
const started = () => (existsSync(join(folder, 'started')) ? readFileSync(join(folder, 'started'), 'utf8') : '')

/** A program that writes down which version has started, and how. */
function programWrite(program: string, version: string, end = '') {
  mkdirSync(join(program, 'build/program'), { recursive: true })
  // There are no `scripts` in it, so the folder counts as an installed program and not as a source
  // folder.
  writeFileSync(join(program, 'package.json'), '{"type":"module"}')
  const note = `appendFileSync(${JSON.stringify(join(folder, 'started'))}, ['${version}', ...process.argv.slice(2), ''].join(' '))`
  writeFileSync(mainOf(program), `import { appendFileSync } from 'node:fs'\n${note}\n${end}`)
  writeFileSync(join(program, 'build/program/updateHandOver.js'), handOverScript)
}

function installCreate(startLimitMs?: number) {
  // Ended already, so that the new version can take its place at once.
  const pid = Number(execFileSync(process.execPath, ['-p', 'process.pid'], { encoding: 'utf8' }))
  // Started hidden, so that the tests can tell whether a restart keeps the option or drops it.
  const argv = [process.execPath, mainOf(programFolder()), '--hidden']
  const program = Object.assign(new EventEmitter(), { pid, argv, execPath: process.execPath })
  const logger = { info: vi.fn(), warn: vi.fn() }
  const paths = { program: programFolder(), main: mainOf(programFolder()) }
  const owner = program as unknown as NodeJS.Process
  const install = new ProgramInstall(paths, join(folder, 'updates'), logger, owner, startLimitMs)
  return { install, program, logger }
}

function packagePack(end = ''): string {
  programWrite(join(folder, 'release'), 'new', end)
  const path = join(folder, 'package.tar.gz')
  // Packs the contents and not the folder itself, so that `build/program/core.js` lies directly in
  // the folder it is unpacked to.
  execFileSync('tar', ['-czf', path, '-C', join(folder, 'release'), '.'])
  return path
}

test('a package takes the place of the program, whose old folder goes once the new one has started', async () => {
  programWrite(programFolder(), 'old')
  const { install, program } = installCreate()
  expect(() => install.installAndRestartAtExit()).toThrow('No update has been downloaded')
  const folderNote = join(folder, 'working-folder')
  // The program stays alive for 3 s because one that ended at once would give way to the old
  // version before the folders are checked.
  const end = `appendFileSync(${JSON.stringify(folderNote)}, process.cwd())\nsetTimeout(() => {}, 3000)`
  await install.prepare(packagePack(end), '2.0.0')
  install.installAndRestartAtExit()
  program.emit('exit')
  // No '--hidden' here: a restart that the player asked for shows the window.
  await vi.waitFor(() => expect(started()).toBe('new '))
  // Not the folder of updates, which is deleted below.
  await vi.waitFor(() => expect(readFileSync(folderNote, 'utf8')).toBe(folder))
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(true)
  await install.startConfirm()
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(false)
})

test('a package that no restart installed is installed by the next start, as that was meant', async () => {
  programWrite(programFolder(), 'old')
  const earlier = installCreate()
  await earlier.install.prepare(packagePack(), '2.0.0')
  // `prepare` alone adds no listener for the exit, so nothing is installed now. The next
  // `installCreate` plays the following start and finds the version in the updates folder.
  earlier.program.emit('exit')
  expect(installCreate().install.waitingInstall('1.0.0')).toBe(true)
  await vi.waitFor(() => expect(started()).toBe('new --hidden '))
})

const LIMIT_MS = 200
const laterEnd = (exitCode: number) => `setTimeout(() => process.exit(${exitCode}), ${2 * LIMIT_MS})`
// An exit code other than 0 brings the old version back and starts it, even after the start limit:
// the second case ends at 400 ms with a limit of 200 ms. A clean exit within the limit also
// restores the old folder, but starts nothing and does not mark the version as failed, so it can
// be offered again.
test.each([
  { is: 'with an error', end: 'process.exit(1)', starts: 'new --hidden old --hidden ', isOffered: false },
  {
    is: 'with an error, hours later',
    end: laterEnd(1),
    limitMs: LIMIT_MS,
    starts: 'new --hidden old --hidden ',
    isOffered: false,
  },
  { is: 'at once', end: 'process.exit(0)', starts: 'new --hidden ', isOffered: true },
])('a new version that ends $is gives way to the old one', async ({ end, limitMs, starts, isOffered }) => {
  programWrite(programFolder(), 'old')
  await installCreate().install.prepare(packagePack(end), '2.0.0')
  const { install } = installCreate(limitMs)
  expect(install.waitingInstall('1.0.0')).toBe(true)
  // Both are polled together, because the hand-over works in another process and a start may be
  // noted before the folders have their final places.
  await vi.waitFor(() => {
    expect(started()).toBe(starts)
    expect(readFileSync(mainOf(programFolder()), 'utf8')).toContain('old')
  })
  expect(install.hasFailed('2.0.0')).toBe(!isOffered)
  expect(install.hasFailed('2.0.1')).toBe(false)
  // The version that came back does not try again.
  expect(install.waitingInstall('1.0.0')).toBe(false)
})

test('a new version that was closed without an error after a while stays', async () => {
  programWrite(programFolder(), 'old')
  await installCreate().install.prepare(packagePack(laterEnd(0)), '2.0.0')
  installCreate(LIMIT_MS).install.waitingInstall('1.0.0')
  await vi.waitFor(() => expect(started()).toBe('new --hidden '))
  // The new version ends after 400 ms. Waiting 800 ms gives the hand-over time to put the old one
  // back, if it wrongly did so.
  await delay(4 * LIMIT_MS)
  expect(readFileSync(mainOf(programFolder()), 'utf8')).toContain('new')
})

test('a failed start brings the old version back when nobody has watched it', async () => {
  programWrite(programFolder(), 'new')
  // This is how the folders lie after an exchange: the new version in place, the old one beside
  // it.
  programWrite(join(folder, '.vantor-previous'), 'old')
  const { install } = installCreate()
  install.startFail('2.0.0')
  await vi.waitFor(() => expect(started()).toBe('old --hidden '), { timeout: 10_000 })
  expect(install.hasFailed('2.0.0')).toBe(true)

  // Deleted after its good start, the old version is gone for ever.
  programWrite(join(folder, '.vantor-previous'), 'older')
  await install.startConfirm()
  // With no previous version left, `startFail` returns before it creates the updates folder. That
  // the folder is still absent shows that nothing was handed over.
  install.startFail('1.0.0')
  expect(existsSync(join(folder, 'updates'))).toBe(false)
})

test('a damaged package is told in words, and leaves nothing behind', async () => {
  programWrite(programFolder(), 'old')
  const path = packagePack()
  // The first 100 bytes keep the start of the archive but cut off the rest, so `tar` fails while
  // unpacking.
  writeFileSync(path, readFileSync(path).subarray(0, 100))
  await expect(installCreate().install.prepare(path, '2.0.0')).rejects.toThrow('The downloaded update is damaged.')
  expect(existsSync(join(folder, '.vantor-next'))).toBe(false)
})

test.each([
  ['.git', ''],
  ['package.json', '{"scripts":{"start":"node ."}}'],
])('a source folder, known by its %s, is never touched', async (name, content) => {
  programWrite(programFolder(), 'old')
  if (content) writeFileSync(join(programFolder(), name), content)
  else mkdirSync(join(programFolder(), name))
  const { install, program } = installCreate()
  await install.prepare(packagePack(), '2.0.0')
  expect(existsSync(join(folder, '.vantor-next'))).toBe(false)
  // `prepare` only logs the refusal and resolves. The explicit restart throws, so that whoever
  // asked for it learns why.
  expect(program.listenerCount('exit')).toBe(0)
  expect(() => install.installAndRestartAtExit()).toThrow('source folder')
})

test('versions are in the order of their numbers, pre-releases before their release', () => {
  const versions = ['1.2.0-beta.2', '1.2.0-beta.10', '1.2.0', '1.2.1', '1.10', '2.0.0-rc.1', '2.0.0']
  // Reversed first, so that the sort has work to do. Comparing as text would put beta.10 before
  // beta.2 and 1.10 before 1.2.0.
  expect([...versions].reverse().sort(versionCompare)).toEqual(versions)
  // A leading "v" is ignored, and a missing part counts as 0.
  expect(versionCompare('v1.2', '1.2.0')).toBe(0)
})
