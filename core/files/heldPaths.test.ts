import { chmodSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { fileReplace } from './fileReplace'
import { heldRetry, isHeld } from './heldPaths'

const refusal = (code: string) => Object.assign(new Error(code), { code })

test('what another program holds for a moment is tried again, and any other refusal is told at once', async () => {
  const refusals = ['ENOTEMPTY', 'ENOTEMPTY', 'ENOENT', 'ENOTEMPTY']
  const work = async () => {
    throw refusal(refusals.shift()!)
  }
  await expect(heldRetry(work, { recursive: true })).rejects.toThrow('ENOENT')
  expect(refusals).toEqual(['ENOTEMPTY'])
})

test.each([
  ['EBUSY', 'win32', {}, true],
  ['EPERM', 'win32', {}, true],
  ['EACCES', 'win32', {}, true],
  ['EBUSY', 'linux', {}, false],
  ['EPERM', 'linux', {}, false],
  ['EACCES', 'darwin', {}, false],
  ['ENOTEMPTY', 'win32', { recursive: true }, true],
  ['ENOTEMPTY', 'win32', {}, false],
  ['EXDEV', 'win32', {}, false],
] as const)('%s on %s with %o may pass: %s', (code, platform, options, mayPass) => {
  expect(isHeld(refusal(code), options, platform)).toBe(mayPass)
})

test.runIf(process.platform === 'win32')('a write-protected file of Windows is refused at once', () => {
  const path = fileWrite(join(folderTemporary(), 'settings.ini'), 'old')
  chmodSync(path, 0o444)
  const startedAt = performance.now()
  expect(() => fileReplace(path, 'new')).toThrow('EPERM')
  expect(performance.now() - startedAt).toBeLessThan(400)
  expect(readFileSync(path, 'utf8')).toBe('old')
  chmodSync(path, 0o666)
})
