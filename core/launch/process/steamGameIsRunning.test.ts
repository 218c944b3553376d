import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import type { UserFile } from '../../../common/records'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import { steamGameIsRunning } from './steamGameIsRunning'

const { platform } = process
afterEach(() => {
  Object.defineProperty(process, 'platform', { value: platform })
  vi.unstubAllEnvs()
})

const regLine = (value: string) => `echo '    RunningAppID    REG_DWORD    ${value}'`
const game = '/lib/steamapps/common/Game 2'

// Programs of these systems are played by made-up ones.
test.skipIf(platform === 'win32').each([
  ['win32', 'reg', regLine('0x26c'), true],
  ['win32', 'reg', regLine('0x0'), false],
  ['win32', 'reg', regLine('0x26d'), false],
  ['win32', 'reg', 'exit 1', null],
  ['darwin', 'ps', `echo '${game}/game_osx -steam'`, true],
  ['darwin', 'ps', `echo '/Steam.app/Contents/MacOS/steam_osx'; echo '${game}00/game'`, false],
])('on %s, where %s answers with "%s", the game runs: %s', async (system, program, answer, isRunning) => {
  const folder = folderTemporary()
  fileWrite(join(folder, program), `#!/bin/sh\n${answer}\n`, 0o755)
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  Object.defineProperty(process, 'platform', { value: system })
  expect(await steamGameIsRunning('620', { path: game } as UserFile)).toBe(isRunning)
})
