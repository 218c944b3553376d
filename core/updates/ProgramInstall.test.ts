import { execFileSync } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Rollup } from 'vite'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { ProgramInstall } from './ProgramInstall'
import { versionCompare } from './versionCompare'

let handOverScript = ''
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
  folder = realpathSync(folderTemporary())
  mkdirSync(join(folder, 'updates'))
})

const programFolder = () => join(folder, 'vantor')
const mainOf = (program: string) => join(program, 'build/program/core.js')
const started = () => (existsSync(join(folder, 'started')) ? readFileSync(join(folder, 'started'), 'utf8') : '')

/** A program that writes down which version has started, and how. */
function programWrite(program: string, version: string, end = '') {
  mkdirSync(join(program, 'build/program'), { recursive: true })
  writeFileSync(join(program, 'package.json'), '{"type":"module"}')
  const note = `appendFileSync(${JSON.stringify(join(folder, 'started'))}, ['${version}', ...process.argv.slice(2), ''].join(' '))`
  writeFileSync(mainOf(program), `import { appendFileSync } from 'node:fs'\n${note}\n${end}`)
  writeFileSync(join(program, 'build/program/updateHandOver.js'), handOverScript)
}

function installCreate() {
  // Ended already, so that the new version can take its place at once.
  const pid = Number(execFileSync(process.execPath, ['-p', 'process.pid'], { encoding: 'utf8' }))
  const argv = [process.execPath, mainOf(programFolder()), '--hidden']
  const program = Object.assign(new EventEmitter(), { pid, argv, execPath: process.execPath })
  const logger = { info: vi.fn(), warn: vi.fn() }
  const paths = { program: programFolder(), main: mainOf(programFolder()) }
  const install = new ProgramInstall(paths, join(folder, 'updates'), logger, program as unknown as NodeJS.Process)
  return { install, program, logger }
}

function packagePack(end = ''): string {
  programWrite(join(folder, 'release'), 'new', end)
  const path = join(folder, 'package.tar.gz')
  execFileSync('tar', ['-czf', path, '-C', join(folder, 'release'), '.'])
  return path
}

test('a package takes the place of the program, whose old folder goes once the new one has started', async () => {
  programWrite(programFolder(), 'old')
  const { install, program } = installCreate()
  expect(() => install.installAndRestartAtExit()).toThrow('No update has been downloaded')
  await install.prepare(packagePack(), '2.0.0')
  install.installAndRestartAtExit()
  program.emit('exit')
  await vi.waitFor(() => expect(started()).toBe('new '))
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(true)
  await install.startConfirm()
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(false)
})

test('a package that no restart installed is installed by the next start, as that was meant', async () => {
  programWrite(programFolder(), 'old')
  const earlier = installCreate()
  await earlier.install.prepare(packagePack(), '2.0.0')
  earlier.program.emit('exit')
  expect(installCreate().install.waitingInstall('1.0.0')).toBe(true)
  await vi.waitFor(() => expect(started()).toBe('new --hidden '))
})

test.each([
  { is: 'with an error', end: 'process.exit(1)', starts: 'new --hidden old --hidden ', isOffered: false },
  { is: 'at once', end: 'process.exit(0)', starts: 'new --hidden ', isOffered: true },
])('a new version that ends $is gives way to the old one', async ({ end, starts, isOffered }) => {
  programWrite(programFolder(), 'old')
  await installCreate().install.prepare(packagePack(end), '2.0.0')
  const { install } = installCreate()
  expect(install.waitingInstall('1.0.0')).toBe(true)
  await vi.waitFor(() => {
    expect(started()).toBe(starts)
    expect(readFileSync(mainOf(programFolder()), 'utf8')).toContain('old')
  })
  expect(install.hasFailed('2.0.0')).toBe(!isOffered)
  expect(install.hasFailed('2.0.1')).toBe(false)
  // The version that came back does not try again.
  expect(install.waitingInstall('1.0.0')).toBe(false)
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
  expect(program.listenerCount('exit')).toBe(0)
  expect(() => install.installAndRestartAtExit()).toThrow('source folder')
})

test('versions are in the order of their numbers, pre-releases before their release', () => {
  const versions = ['1.2.0-beta.2', '1.2.0-beta.10', '1.2.0', '1.2.1', '1.10', '2.0.0-rc.1', '2.0.0']
  expect([...versions].reverse().sort(versionCompare)).toEqual(versions)
  expect(versionCompare('v1.2', '1.2.0')).toBe(0)
})
