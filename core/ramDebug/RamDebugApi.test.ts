import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { RamDebugApi, sanitizeTraceFilename } from './RamDebugApi'

test.each([
  ['../folder/my trace.json', 'my_trace.json'],
  ['caché.txt', 'cach_.txt'],
  ['///', 'ram-trace.json'],
  ['', 'ram-trace.json'],
  [`${'a'.repeat(200)}.json`, 'a'.repeat(120)],
])('a trace named %s is written as %s', (name, safe) => {
  expect(sanitizeTraceFilename(name)).toBe(safe)
})

test('a trace replaces the one of its name, whether it comes as text or as a file of the page', async () => {
  const folder = folderTemporary()
  vi.spyOn(process, 'cwd').mockReturnValue(folder)
  const handedOver = join(folder, 'page-file')
  writeFileSync(handedOver, 'long')
  const api = new RamDebugApi()
  const { path } = await api.writeTraceToProjectTmp({ filename: 'a.json', content: 'short' })
  expect([path, readFileSync(path, 'utf8')]).toEqual([join(folder, 'tmp', 'a.json'), 'short'])
  await api.writeTraceToProjectTmp({ filename: 'a.json', content: { path: handedOver } })
  expect([readFileSync(path, 'utf8'), existsSync(handedOver)]).toEqual(['long', false])
  vi.restoreAllMocks()
})
