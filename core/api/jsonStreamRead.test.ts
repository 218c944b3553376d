import { Readable } from 'node:stream'
import { expect, test } from 'vitest'
import { jsonStreamRead } from './jsonStreamRead'

const CHUNK_LENGTH = 65_001
const read = (text: string) => {
  const bytes = Buffer.from(text)
  const chunks = Array.from({ length: Math.ceil(bytes.length / CHUNK_LENGTH) }, (_, at) =>
    bytes.subarray(at * CHUNK_LENGTH, (at + 1) * CHUNK_LENGTH),
  )
  return jsonStreamRead(Readable.from(chunks))
}

const files = Array.from({ length: 4000 }, (_, id) => ({ id, path: `/é/},{"id":${id}.nes`, game: null, more: { id } }))

test.each<[string, unknown]>([
  ['a list', files],
  ['a list in a record', { total: 5, 'a "name" [': '{[', data: files, next: [{ id: 1 }] }],
  ['a list after another', { none: [], data: files }],
  ['records with lists', { data: files.map((file) => ({ ...file, assets: files.slice(0, 3) })) }],
  ['records of great length', files.slice(0, 9).map((file) => ({ file, content: 'x\\"'.repeat(40_000) }))],
  ['a list of texts', files.map(({ path }) => path)],
  ['a long text', { content: 'x\\"'.repeat(200_000) }],
  ['a short answer', { data: [{ id: 1 }] }],
])('%s is read as by JSON.parse', async (_, value) => {
  for (const text of [JSON.stringify(value), JSON.stringify(value, null, 2)]) expect(await read(text)).toEqual(value)
})

test('what is no JSON stays text', async () => {
  for (const text of ['', 'Bad gateway', '<html>'.repeat(50_000)]) expect(await read(text)).toBe(text)
  expect(await read(JSON.stringify(files).slice(0, -9))).toEqual(expect.any(String))
})
