import { expect, test } from 'vitest'
import { sanitizeTraceFilename } from './RamDebugApi'

test.each([
  ['../folder/my trace.json', 'my_trace.json'],
  ['caché.txt', 'cach_.txt'],
  ['///', 'ram-trace.json'],
  ['', 'ram-trace.json'],
  [`${'a'.repeat(200)}.json`, 'a'.repeat(120)],
])('a trace named %s is written as %s', (name, safe) => {
  expect(sanitizeTraceFilename(name)).toBe(safe)
})
