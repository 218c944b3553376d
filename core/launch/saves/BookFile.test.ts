import { copyFileSync, existsSync, truncateSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'
import { beforeAll, expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../../tests/support/temporaryFiles'
import type { AccountNames } from '../../api/AccountNames'
import { BookFile } from './BookFile'
import { type Save, SaveBook } from './SaveBook'
import { SaveContents } from './SaveContents'

const sqlRun = (path: string, sql: string) => {
  const database = new Database(path)
  database.exec(sql)
  database.close()
}

// Held until the end: on Windows, libsql crashes when a database that nobody has closed is collected as garbage.
const books: BookFile[] = []
function bookOpen(path: string): BookFile {
  const book = new BookFile(path)
  books.push(book)
  return book
}

let sound = ''
beforeAll(() => {
  sound = join(folderTemporary(), 'sound.db')
  const book = bookOpen(sound)
  book.write(Array.from({ length: 300 }, (_, at) => [String(at), { text: 'x'.repeat(1000) }]))
  expect(book.read()).toHaveLength(300)
})

test.each<[string, (path: string) => void]>([
  ['is no database', (path) => writeFileSync(path, 'damaged')],
  ['ends too early', (path) => truncateSync(path, 100_000)],
  ['has another version', (path) => sqlRun(path, 'PRAGMA user_version = 2')],
  ['holds half a value', (path) => sqlRun(path, `UPDATE book SET value = '{' WHERE key = '7'`)],
])('a book of saves that %s is put aside, and a new one begins', (_what, damage) => {
  const path = join(folderTemporary(), 'saves.db')
  copyFileSync(sound, path)
  damage(path)
  const book = bookOpen(path)
  expect(book.read()).toBeNull()
  expect(existsSync(`${path}.damaged`)).toBe(true)
  book.write([['a', 1]])
  expect(book.read()).toEqual([['a', 1]])
})

test('a book that was lost knows the saves whose contents lie beside it', async () => {
  const folder = folderTemporary()
  const bookCreate = () =>
    new SaveBook(bookOpen(join(folder, 'saves.db')), new SaveContents(join(folder, 'contents')), {} as AccountNames)
  const place = { folder, key: 'Zelda.srm', title: 'Zelda', cloud: { type: 'GAME', userFile: { path: 'Zelda.sfc' } } }
  const facts = { account: 'ada', place, hash: 'a', state: 'WAITING' } as unknown as Save
  const path = fileWrite(join(folder, 'Zelda.srm'), 'progress')
  const { id } = await bookCreate().add(facts, { kind: 'RAW', fileName: 'Zelda.srm', path })
  writeFileSync(join(folder, 'saves.db'), 'damaged')
  expect([...bookCreate().saves]).toMatchObject([{ id, account: 'ada', state: 'WAITING' }])
})
