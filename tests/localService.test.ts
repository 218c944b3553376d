// The local service outlives the program that has started it, and must not show the next one what is no longer so.
import { existsSync, rmSync, utimesSync } from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { afterAll, expect, test, vi } from 'vitest'
import { localServiceKeep } from '../core/start/localServiceKeep'
import { folderTemporary } from './support/temporaryFiles'

const serviceFile = join(import.meta.dirname, '../build/program/service.js')
const home = folderTemporary()
const dataFolder = join(home, 'vantor-service')
vi.stubEnv('XDG_DATA_HOME', home)

async function portFree(): Promise<number> {
  const server = createServer()
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as { port: number }
  await new Promise((resolve) => server.close(resolve))
  return port
}
const url = `http://localhost:${await portFree()}/vantor`
const healthGet = () => fetch(`${url}/health`)

const logger = { info: vi.fn(), warn: vi.fn() }
const startsOf = async (change?: () => void) => {
  change?.()
  logger.info.mockClear()
  await localServiceKeep(url, serviceFile, logger)
  expect((await healthGet()).ok).toBe(true)
  return logger.info.mock.calls.length
}

afterAll(async () => {
  rmSync(dataFolder, { recursive: true, force: true })
  await expect(healthGet()).rejects.toThrow()
})

test('a service that runs already is used, unless it is of another build or its data has been deleted', async () => {
  expect(await startsOf()).toBe(1)
  expect(await startsOf()).toBe(0)
  expect(await startsOf(() => utimesSync(serviceFile, new Date(), new Date()))).toBe(1)
  expect(await startsOf(() => rmSync(dataFolder, { recursive: true }))).toBe(1)
  expect(existsSync(dataFolder)).toBe(true)
})
