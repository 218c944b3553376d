/*
 * Runs the lookup of the Documents folder on Linux as if on Windows: the hooks fake the platform,
 * the home folder and the search path, so that shell scripts answer for `powershell.exe` and
 * `reg`. Each test imports a fresh copy of the module, reads the folder and then compares what the
 * getter returns.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'

/**
 * Evaluated while the file loads, before the hook replaces the platform with `win32`, so it sees
 * the real system.
 */
const testOnLinux = test.runIf(process.platform === 'linux')

// Scripts stand in for the programs of Windows.
let folder = ''
beforeEach(() => {
  folder = folderTemporary()
  vi.stubEnv('PATH', `${folder}:${process.env.PATH}`)
  vi.stubEnv('HOME', '/home/ada')
  vi.spyOn(process, 'platform', 'get').mockReturnValue('win32')
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

/** As at a start: the program keeps what Windows has told it. */
async function programOpen() {
  // The found folder and the pending question live in module variables, which only a new import
  // clears.
  vi.resetModules()
  const { initLogger } = await import('./LoggerApi')
  initLogger(folder)
  return import('./documentsFolder')
}
const scriptWrite = (name: string, lines: string) => fileWrite(join(folder, name), `#!/bin/sh\n${lines}\n`, 0o755)

testOnLinux('Windows is asked once by all who wait for Documents, and again after a failure', async () => {
  const { documentsFolderGet, documentsFolderRead } = await programOpen()
  const asked = join(folder, 'asked')
  // The first answer is a failure.
  scriptWrite('powershell.exe', `echo x >> '${asked}'\n[ "$(wc -l < '${asked}')" -gt 1 ] && echo '/cloud/Dokumente'`)
  await Promise.all([documentsFolderRead(), documentsFolderRead()])
  expect(documentsFolderGet()).toBe('/home/ada/Documents')
  await Promise.all([documentsFolderRead(), documentsFolderRead()])
  await documentsFolderRead()
  // Five calls led to two questions: the first pair shares the failure, the second pair shares the
  // success, and the last call finds the folder kept.
  expect([documentsFolderGet(), readFileSync(asked, 'utf8')]).toEqual(['/cloud/Dokumente', 'x\nx\n'])
})

testOnLinux.each([
  ['%HOME%/OneDrive/Documents', '/home/ada/OneDrive/Documents'],
  ['D:/My Documents', 'D:/My Documents'],
  ['D:/????', '/home/ada/Documents'],
])('without PowerShell, the registry tells that Documents is %s', async (value, expected) => {
  const { documentsFolderGet, documentsFolderRead } = await programOpen()
  scriptWrite('powershell.exe', 'exit 1')
  // The value is an argument of `printf`, not part of its format, so `%HOME%` arrives unchanged.
  scriptWrite('reg', `printf '\\nHKEY_CURRENT_USER\\n    Personal    REG_EXPAND_SZ    %s\\r\\n\\n' '${value}'`)
  await documentsFolderRead()
  expect(documentsFolderGet()).toBe(expected)
})
