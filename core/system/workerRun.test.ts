/*
 * Runs real worker threads from small scripts that the tests write into one temporary folder. A
 * script gets its input as `workerData` and posts messages back; the tests compare the result, the
 * log calls and the error texts that come out of `workerRun`. The spies are set on the logger that
 * `workerRun` fetches for itself, so both have to get the same object.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { folderTemporary } from '../../tests/support/temporaryFiles'
import { inputRead } from '../../workers/protocol/inputRead'
import type { WorkerProgressMessage } from '../../workers/protocol/messages'
import { loggerGet } from './LoggerApi'
import { workerRunCreate } from './workerRun'

const folder = folderTemporary()
const logger = loggerGet()

// Scripts of the test's own: any text is a job's name here.
const workerRun = workerRunCreate(folder) as (name: string, ...values: unknown[]) => Promise<unknown>

/**
 * Returns the job's name, ready to be passed to `workerRun`. The `package.json` makes Node.js read
 * the `.js` files as ES modules; without it, their `import` lines could fail.
 */
function scriptWrite(name: string, code: string): string {
  writeFileSync(join(folder, 'package.json'), '{"type":"module"}')
  writeFileSync(join(folder, `${name}.js`), `import { parentPort, workerData } from 'node:worker_threads'\n${code}`)
  return name
}

test('log lines, progress and long lists come before the one result', async () => {
  const logged = (['warn', 'debug'] as const).map((level) => vi.spyOn(logger, level))
  const script = scriptWrite(
    'result',
    `import { serialize } from 'node:v8'
    parentPort.postMessage({ type: 'log', level: 'warn', data: 'half way' })
    parentPort.postMessage({ type: 'log', level: 'debug', data: 'a detail' })
    parentPort.postMessage({ type: 'progress', id: 'result', stage: 'scanning', percent: 50 })
    parentPort.postMessage({ type: 'list', name: 'files', pieces: [['a', 'b'], ['c']].map((files) => serialize(files)) })
    parentPort.postMessage({ doubled: workerData * 2 })`,
  )
  const told: WorkerProgressMessage[] = []
  const onProgress = (progress: WorkerProgressMessage) => void told.push(progress)
  // The two pieces of `files` are joined in order and added to the posted object, beside 21 * 2 =
  // 42.
  expect(await workerRun(script, 21, { onProgress })).toEqual({ doubled: 42, files: ['a', 'b', 'c'] })
  expect(told).toMatchObject([{ id: 'result', percent: 50 }])
  expect(logged.map((log) => log.mock.calls)).toEqual([[['half way']], [['a detail']]])
})

test('the long lists of an input arrive whole', async () => {
  const script = scriptWrite('echo', 'parentPort.postMessage({ workerData })')
  // 2001 entries are enough for more than one piece, so `files` travels packed, while the single
  // entry of `folders` stays a plain list.
  const input = { system: 'NES', files: Array.from({ length: 2001 }, (_, id) => ({ id })), folders: ['/roms'] }
  const answer = (await workerRun(script, input)) as { workerData: object }
  expect(answer.workerData).not.toHaveProperty('files')
  expect(inputRead(answer.workerData)).toEqual(input)
})

// The thrown error arrives before the exit event and settles the call first, so its text has no
// owner. An exit without a result fails even with code 0.
test.each([
  ['silent', '', 'silent worker exit code 0', 'ApiVantor worker exit code 0'],
  ['leaving', 'process.exit(3)', 'leaving worker exit code 3', 'ApiVantor worker exit code 3'],
  ['breaking', "throw new Error('no luck')", 'no luck', 'no luck'],
])('a %s worker fails its call, in the words of its owner', async (name, code, failure, ownersFailure) => {
  const script = scriptWrite(name, code)
  await expect(workerRun(script, null)).rejects.toThrow(new Error(failure))
  await expect(workerRun(script, null, { owner: 'ApiVantor' })).rejects.toThrow(new Error(ownersFailure))
})

test('a worker that cannot be started fails its call', async () => {
  const errorLog = vi.spyOn(logger, 'error')
  // A function has no entries to pack, so it is passed on as it is, and the constructor of
  // `Worker` throws because functions cannot be cloned.
  await expect(workerRun(scriptWrite('unstarted', ''), () => {})).rejects.toThrow('could not be cloned')
  expect(errorLog).toHaveBeenCalledWith(expect.stringMatching(/^unstarted error: /))
  // The name is refused before a path is built from it. A missing script is only noticed by the
  // started thread, which reports it as an error event.
  await expect(workerRun('../elsewhere', null)).rejects.toThrow('There is no worker')
  await expect(workerRun('missing', null)).rejects.toThrow('Cannot find module')
})
