// Games without an emulator. What only Windows has is played by made-up programs.
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { EmulatorCommands, LauncherDescriptor, UserFile } from '../../../common/records'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { EmulatorApi } from '../EmulatorApi'
import { programFileGet } from '../process/programFileGet'
import type { LauncherServices } from './LauncherBase'
import { NativePcMacLauncher } from './NativePcLauncher'
import { NativePcWindowsLauncher } from './NativePcWindowsLauncher'

const CMD = 'C:\\Windows\\System32\\cmd.exe'
const services = {} as LauncherServices

let folder = ''
beforeEach(() => {
  folder = folderTemporary()
  vi.stubEnv('ComSpec', CMD)
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
})
afterEach(() => vi.unstubAllEnvs())

/** Windows runs no shell scripts. */
const testWithScripts = test.skipIf(process.platform === 'win32')
const programWrite = (name: string, ...lines: string[]) =>
  fileWrite(join(folder, name), ['#!/bin/sh', ...lines, ''].join('\n'), 0o755)
const fileOf = (path: string, nativePc: object = {}) =>
  ({ path, emulatorCommands: { nativePc } as EmulatorCommands }) as UserFile

async function windowsCommand(path: string, nativePc: object = {}) {
  const command = await new NativePcWindowsLauncher(services).execArgsGet(fileOf(path, nativePc))
  return [command.execCommand, ...command.clFlags, ...command.clArgs]
}

test('a game on Windows is started by the interpreter, which no file name can give a second command', async () => {
  const game = fileWrite(join(folder, 'a&b.exe'))
  const line = `"start "" /D "${folder}" /wait "${game}" "-fullscreen" "C:\\My Saves\\\\" "-x""`
  const args = '-fullscreen "C:\\My Saves\\" -x'
  expect(await windowsCommand(game, { args })).toEqual([CMD, '/d', '/s', '/c', line])
  expect(await windowsCommand(game, { args: [' -x ', ''], useWindowsShell: 'false' })).toEqual([game, '-x'])
  // Without `call`, the second interpreter would drop the quotes around the name.
  const batch = fileWrite(join(folder, 'a&b.bat'))
  const batchLine = `"start "" /D "${folder}" /wait "${CMD}" /d /c call "${batch}" "-x""`
  expect((await windowsCommand(batch, { args: '-x', useWindowsShell: false })).at(-1)).toBe(batchLine)
  const hatLine = batchLine.replace('call', '@').replace('"-x"', '"a^b"')
  expect((await windowsCommand(batch, { args: 'a^b' })).at(-1)).toBe(hatLine)
  await expect(windowsCommand(join(folder, 'gone.exe'))).rejects.toThrow('Launcher not found')
  await expect(windowsCommand(' ')).rejects.toThrow('Missing game path')
})

testWithScripts(
  'a shortcut says what is started, where and with what, and its name is never a part of a script',
  async () => {
    const game = fileWrite(join(folder, 'Jeu été.exe'))
    programWrite('powershell.exe', 'case "$*" in *touch*) exit 1;; esac', 'cat "$VANTOR_SHORTCUT"')
    const link = join(folder, 'a; touch b.lnk')
    const data = { targetPath: game, arguments: '-windowed', workingDirectory: '/' }
    fileWrite(link, JSON.stringify(data))
    const line = `"start "" /D "/" /wait "${game}" "-windowed" "-skipintro""`
    expect((await windowsCommand(link, { args: '-skipintro' })).at(-1)).toBe(line)
    fileWrite(link, JSON.stringify({ ...data, targetPath: 'gone.exe' }))
    await expect(windowsCommand(link)).rejects.toThrow(`Shortcut target not found: ${folder}/gone.exe`)
    fileWrite(link)
    await expect(windowsCommand(link)).rejects.toThrow(`Shortcut has no target: ${link}`)
  },
)

testWithScripts('what has to run before a game has ended when the game starts', async () => {
  const launcher = new NativePcWindowsLauncher(services)
  const command = programWrite('mount', 'sleep 0.2', 'pwd > "$1"')
  const preLaunch = { command, args: `"${join(folder, 'done here')}"` }
  await launcher.gamePlayBefore(fileOf('x', { preLaunch }))
  expect(readFileSync(join(folder, 'done here'), 'utf8').trim()).toBe(folder)
  await expect(launcher.gamePlayBefore(fileOf('x', { preLaunch: { command: '/gone' } }))).rejects.toThrow(
    'Program not found: /gone',
  )
  await launcher.gamePlayBefore(fileOf('x', { preLaunch: { command: '/gone', waitForExit: false } }))
  expect(launcher.preLaunchExecInfo({ command: '/a&b.bat', args: '1' }).args).toEqual([
    '/d',
    '/s',
    '/c',
    '""/a&b.bat" "1""',
  ])
})

test('an application of macOS is opened by the system, which waits for its end', () => {
  const command = new NativePcMacLauncher(services).execArgsGet(fileOf('/games/My Game.app'))
  expect(command).toMatchObject({ execCommand: '/usr/bin/open', clArgs: ['-W', '-a', '/games/My Game.app'] })
  // An emulator gets the game as an argument, so its program is started directly and not by the system.
  fileWrite(join(folder, 'Azahar.app/Contents/MacOS/a helper'))
  const program = fileWrite(join(folder, 'Azahar.app/Contents/MacOS/azahar'))
  expect(programFileGet(join(folder, 'Azahar.app'))).toBe(program)
})

test.runIf(process.platform === 'linux')(
  'only a game that could be started counts as played, and one that fails says why',
  async () => {
    const [toastError, eventCreate, eventSend] = [vi.fn(), vi.fn(), vi.fn()]
    const apiBase = {
      toastError,
      eventCreate,
      eventSend,
      readsLimit: (start: () => Promise<void>) => start(),
      waitGet: () => 8000,
    }
    const vantor = { systemGet: async () => null }
    const playStats = { gameStarted: vi.fn(), gameResumed: vi.fn(), gameEnded: vi.fn() }
    const emulators = new EmulatorApi(
      {
        apiBase,
        apiVantor: vantor,
        userDataFolder: folder,
        accounts: { currentGet: () => null },
        saves: { openSend: async () => {} },
      } as unknown as LauncherServices,
      playStats,
      () => expect.unreachable(),
    )
    const native = { exe: 'native' } as LauncherDescriptor
    const play = (path: string) => {
      emulators.programsKnow([path])
      return emulators.gamePlay({ gameId: 'g', title: 'Castle', path } as UserFile, native)
    }

    expect(await play(fileWrite(join(folder, 'windows.exe')))).toMatchObject({ success: false })
    expect(toastError).toHaveBeenCalledWith(
      expect.stringContaining('windows.exe cannot be started: it has no permission'),
    )
    expect([await emulators.gameIsRunning(), playStats.gameStarted.mock.calls]).toEqual([false, []])

    expect(await play(programWrite('game.sh', 'touch played'))).toMatchObject({ success: true })
    await vi.waitFor(async () => expect(await emulators.gameIsRunning()).toBe(false), 5000)
    expect([existsSync(join(folder, 'played')), playStats.gameEnded.mock.calls]).toEqual([true, [['g']]])
    await vi.waitFor(() => expect(eventCreate).toHaveBeenCalledTimes(2))

    toastError.mockClear()
    for (const line of ['sleep 60 & kill $!; wait $!', './gone']) {
      await play(programWrite('broken.sh', `cd ${folder}`, line))
      await vi.waitFor(async () => expect(await emulators.gameIsRunning()).toBe(false), 5000)
    }
    // The first one was ended from outside, as by a player who quits.
    expect(toastError.mock.calls).toEqual([[expect.stringMatching(/^Castle: .*gone: not found$/), 10_000]])
  },
)
