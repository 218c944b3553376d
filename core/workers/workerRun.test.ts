import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { initLogger } from '../logger/LoggerApi'
import { workerRun } from './workerRun'

const folder = mkdtempSync(join(tmpdir(), 'vantor-workers-'))
const logger = initLogger(folder)
afterAll(() => rmSync(folder, { recursive: true }))

function scriptWrite(name: string, code: string): string {
  const path = join(folder, `${name}.mjs`)
  writeFileSync(path, `import { parentPort, workerData } from 'node:worker_threads'\n${code}`)
  return path
}

test('the first message that is no log line is the result', async () => {
  const warnLog = vi.spyOn(logger, 'warn')
  const script = scriptWrite(
    'result',
    `parentPort.postMessage({ type: 'log', level: 'warn', data: 'half way' })
    parentPort.postMessage({ doubled: workerData * 2 })`,
  )
  expect(await workerRun('ApiVantor', script, 21)).toEqual({ doubled: 42 })
  expect(warnLog).toHaveBeenCalledWith('half way')
})

test.each([
  ['ends in silence', '', 'ApiVantor worker exit code 0'],
  ['gives up', 'process.exit(3)', 'ApiVantor worker exit code 3'],
  ['breaks', "throw new Error('no luck')", 'no luck'],
])('a worker that %s fails its call', async (name, code, message) => {
  await expect(workerRun('ApiVantor', scriptWrite(name, code), null)).rejects.toThrow(message)
})
