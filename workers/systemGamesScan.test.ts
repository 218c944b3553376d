/*
 * Runs the scan job without a real thread and checks its result, log lines and progress. The
 * module node:worker_threads is replaced by one object, through which scan hands in the job and
 * receives the messages. All tests share one library folder, so files pile up in it and the
 * extensions passed to a scan decide which of them count.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import type { SystemCodeType } from '../common/enumerations'
import { folderTemporary } from '../tests/support/temporaryFiles'
import type { WorkerLogMessage, WorkerProgressMessage } from './protocol/messages'
import type { SystemGamesScanInput, WorkerResult } from './protocol/WorkerJobs'
import { ncaCreate, SWITCH_TEST_KEY_FILE } from './testing/switchFilesCreate'
import { zipCreate } from './testing/zipCreate'

type ScanResult = WorkerResult<'systemGamesScan'>

/**
 * vi.mock is moved above the imports, so what its factory uses must be hoisted too.
 */
const thread = vi.hoisted(() => ({ workerData: {}, parentPort: { postMessage: (_message: unknown) => {} } }))
vi.mock('node:worker_threads', () => ({
  parentPort: thread.parentPort,
  // A getter, because scan puts a new object in place for each run.
  get workerData() {
    return thread.workerData
  },
}))

const library = folderTemporary()

/** Runs the scan job as in a worker thread, until its result. */
async function scan(code: SystemCodeType, validExtensions: unknown, input: Partial<SystemGamesScanInput> = {}) {
  const logs: string[] = []
  const percents: number[] = []
  thread.workerData = { system: { code, validExtensions }, folders: [{ id: 'f', path: library }], ...input }
  const result = await new Promise<ScanResult>((resolve) => {
    // Must be set before the import below, which starts the job. Log and progress messages have a
    // type, and the message without one is the result.
    thread.parentPort.postMessage = (message) => {
      const { type, ...told } = message as WorkerLogMessage | WorkerProgressMessage | (ScanResult & { type: undefined })
      if (type === 'log') logs.push((told as WorkerLogMessage).data)
      else if (type === 'progress') percents.push((told as WorkerProgressMessage).percent)
      else resolve(told as ScanResult)
    }
    // The job starts when its module is loaded. Without the reset a second import would return the
    // loaded module and nothing would run.
    vi.resetModules()
    void import('./systemGamesScan')
  })
  return { result, logs, percents }
}

test('each system is scanned in its own way', async () => {
  writeFileSync(join(library, 'starq.zip'), await zipCreate({ 'starqj/rom.bin': 'x' }))
  const titlesOf = ({ scannedUserFiles }: ScanResult) => scannedUserFiles.map(({ title }) => title)
  const nes = await scan('NES', ['zip'])
  expect(titlesOf(nes.result)).toEqual(['starq'])
  // The job itself sends the first 0 and the last 100; the 100 between them comes from the
  // scanner.
  expect(nes.percents).toEqual([0, 100, 100])
  // The MAME scanner also gives a record for the folder inside the zip.
  expect(titlesOf((await scan('MAME', ['zip'])).result)).toEqual(['starq', 'starqj'])
  const pc = await scan('PC', ['zip'], { scanSteamLibrary: false })
  expect(titlesOf(pc.result)).toEqual(['starq'])
  expect(pc.logs).toContain('[ScanWorker] Skipping Steam scan (folder-scoped PC scan)')
})

test('the key file and the archive tool reach their scanners', async () => {
  const switchProdKeysPath = join(library, 'prod.keys')
  writeFileSync(switchProdKeysPath, SWITCH_TEST_KEY_FILE)
  writeFileSync(join(library, 'Star.nca'), ncaCreate('0100ABCDEF012000'))
  writeFileSync(join(library, 'Star.wua'), '')
  const { result } = await scan('SWITCH', ['nca'], { switchProdKeysPath })
  expect(result.scannedUserFiles).toMatchObject([{ title: 'Star', catalogId: '0100ABCDEF012000' }])
  const wuaToolPath = join(library, 'no-such-tool')
  // The tool does not exist, and the error that names its path proves that the path has arrived.
  expect((await scan('WIIU', ['wua'], { wuaToolPath })).logs).toContainEqual(expect.stringContaining(wuaToolPath))
  expect((await scan('WIIU', ['wua'])).result).toEqual({ scannedUserFiles: [], archivesLeftOut: 1 })
})

test('a scan that fails says so in its result', async () => {
  // A number in place of the list of extensions makes the scanner throw.
  const { result, logs, percents } = await scan('NES', 5)
  expect(result).toEqual({ scannedUserFiles: [], error: expect.stringContaining('is not a function') })
  expect(logs).toContain(`[ScanWorker] ERROR: ${result.error}`)
  expect(percents).toEqual([0, 100])
  // With folders null the job fails on folders.length, before the inner try begins, so this result
  // comes from the outer catch.
  expect((await scan('NES', [], { folders: null as never })).result).toMatchObject({ error: expect.any(String) })
})
