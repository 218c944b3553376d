import { execFileSync } from 'node:child_process'
import { EventEmitter } from 'node:events'
import { existsSync, mkdirSync, readFileSync, realpathSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { ProgramInstall } from './ProgramInstall'
import { updateHandOver } from './updateHandOver'
import { versionCompare } from './versionCompare'

let folder = ''
beforeEach(() => {
  folder = realpathSync(folderTemporary())
})

const programFolder = () => join(folder, 'vantor')
const mainOf = (program: string) => join(program, 'build/program/core.js')
const started = () => (existsSync(join(folder, 'started')) ? readFileSync(join(folder, 'started'), 'utf8') : '')

/** A program that writes down which version has started. */
function programWrite(program: string, version: string, end = '') {
  mkdirSync(join(program, 'build/program'), { recursive: true })
  writeFileSync(join(program, 'package.json'), '{"type":"module"}')
  const note = `import { appendFileSync } from 'node:fs'; appendFileSync(${JSON.stringify(join(folder, 'started'))}, '${version} ')`
  writeFileSync(mainOf(program), `${note}\n${end}`)
}

function installCreate() {
  const program = Object.assign(new EventEmitter(), { pid: 1, argv: [], execPath: process.execPath })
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

function handOver() {
  const ended = execFileSync(process.execPath, ['-p', 'process.pid'], { encoding: 'utf8' })
  return updateHandOver({
    processId: Number(ended),
    programFolder: programFolder(),
    nextFolder: join(folder, '.vantor-next'),
    previousFolder: join(folder, '.vantor-previous'),
    restart: [process.execPath, mainOf(programFolder())],
    logFile: join(folder, 'updates', 'install.log'),
  })
}

test('a package takes the place of the program, whose old folder goes once the new one has started', async () => {
  programWrite(programFolder(), 'old')
  mkdirSync(join(folder, 'updates'))
  const { install, program } = installCreate()
  expect(() => install.restartWant()).toThrow('No update has been downloaded')
  await install.prepare(packagePack())
  install.restartWant()
  expect(program.listenerCount('exit')).toBe(1)
  const handedOver = handOver()
  await vi.waitFor(() => expect(started()).toBe('new '))
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(true)
  await install.startConfirm()
  await handedOver
  expect(existsSync(join(folder, '.vantor-previous'))).toBe(false)
})

test('a new version that cannot start gives way to the old one', async () => {
  programWrite(programFolder(), 'old')
  mkdirSync(join(folder, 'updates'))
  const { install, logger } = installCreate()
  await install.prepare(packagePack('process.exit(1)'))
  await handOver()
  await vi.waitFor(() => expect(started()).toBe('new old '))
  await install.startConfirm()
  expect(logger.warn).toHaveBeenCalledWith(expect.stringContaining('ended with an error'))
})

test.each([
  ['.git', ''],
  ['package.json', '{"scripts":{"start":"node ."}}'],
])('a source folder, known by its %s, is never touched', async (name, content) => {
  programWrite(programFolder(), 'old')
  if (content) writeFileSync(join(programFolder(), name), content)
  else mkdirSync(join(programFolder(), name))
  const { install, program } = installCreate()
  await install.prepare(packagePack())
  expect(existsSync(join(folder, '.vantor-next'))).toBe(false)
  expect(program.listenerCount('exit')).toBe(0)
  expect(() => install.restartWant()).toThrow('source folder')
})

test('versions are in the order of their numbers, pre-releases before their release', () => {
  const versions = ['1.2.0-beta.2', '1.2.0-beta.10', '1.2.0', '1.2.1', '1.10', '2.0.0-rc.1', '2.0.0']
  expect([...versions].reverse().sort(versionCompare)).toEqual(versions)
  expect(versionCompare('v1.2', '1.2.0')).toBe(0)
})
