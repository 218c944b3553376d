import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { FileBytes, fileBodyCreate } from './fileBody'

const folder = folderTemporary()
const server = createServer(async (request, response) => {
  const pieces: Buffer[] = []
  for await (const piece of request) pieces.push(piece)
  if (request.url === '/') response.end(Buffer.concat(pieces))
})
beforeAll(() => new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve)))
afterAll(() => {
  server.closeAllConnections()
  server.close()
})

const send = (path: string, record: object, standstillMs?: number) => {
  const { length, ...body } = fileBodyCreate(record, standstillMs)!
  const { port } = server.address() as AddressInfo
  const headers = { 'Content-Length': String(length) }
  return fetch(`http://127.0.0.1:${port}${path}`, { method: 'POST', headers, ...body } as RequestInit)
}

test.each([0, 1, 2, 3, 700_001])('a file of %i bytes arrives as it is, among the rest of the record', async (size) => {
  const bytes = Buffer.from(Array.from({ length: size }, (_, at) => (at * 7) % 256))
  const file = new FileBytes(fileWrite(join(folder, String(size)), bytes))
  const answer = await send('/', { name: 'Zélda "1"', state: file, thumb: null, slot: 0 })
  const { state, ...rest } = (await answer.json()) as { state: string }
  expect(Buffer.from(state, 'base64').equals(bytes)).toBe(true)
  expect(rest).toEqual({ name: 'Zélda "1"', thumb: null, slot: 0 })
})

test('an upload may be slow, but not stand still', async () => {
  const file = new FileBytes(fileWrite(join(folder, 'large'), Buffer.alloc(2_000_000)))
  const { body, signal } = fileBodyCreate({ file }, 500)!
  const startedAt = Date.now()
  for await (const _ of body) await delay(60)
  expect([Date.now() - startedAt > 500, signal.aborted]).toEqual([true, false])
  await expect(send('/silent', { file }, 500)).rejects.toThrow('The upload stood still for 0.5 seconds')
})
