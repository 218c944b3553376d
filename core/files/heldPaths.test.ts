import { chmodSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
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

// The superuser of Linux may write everywhere.
test.skipIf(process.getuid?.() === 0)('Windows never lets a write-protected file be replaced', () => {
  const dest = fileWrite(join(folderTemporary(), 'settings.ini'))
  const mayPass = () => isHeld(Object.assign(refusal('EPERM'), { dest }), {}, 'win32')
  expect(mayPass()).toBe(true)
  chmodSync(dest, 0o444)
  expect(mayPass()).toBe(false)
  chmodSync(dest, 0o666)
})
