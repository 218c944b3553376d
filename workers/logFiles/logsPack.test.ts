/*
 * Packs one temporary folder again after each change to its logs, so every expectation depends on
 * the files that the steps before it left there.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { logsPack } from './logsPack'

test('the logs that are there are packed as one text', async () => {
  const folder = folderTemporary()
  const textOf = async () => gunzipSync(await logsPack(folder)).toString()
  expect(await textOf()).toBe('')
  mkdirSync(join(folder, 'logs'))
  writeFileSync(join(folder, 'logs/combined.log'), 'both\n')
  // The empty line belongs to the heading of combined.log, so it comes even without an error.log
  // above it.
  expect(await textOf()).toBe('\n=== combined.log ===\nboth\n')
  writeFileSync(join(folder, 'logs/error.log'), 'é')
  expect(await textOf()).toBe('=== error.log ===\né\n=== combined.log ===\nboth\n')
  rmSync(join(folder, 'logs/error.log'))
  // Reading a folder fails with EISDIR. Only ENOENT counts as an absent log, so this error must
  // reach the caller.
  mkdirSync(join(folder, 'logs/error.log'))
  await expect(logsPack(folder)).rejects.toThrow('EISDIR')
})
