import { createHash } from 'node:crypto'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { zipCreate } from '../testing/zipCreate'
import { hashFile, readRomFileBytes } from './romHash'

const folder = folderTemporary()

const fileCreate = (name: string, content: string | Buffer) => fileWrite(join(folder, name), content)

const md5Of = (content: string | Buffer) => createHash('md5').update(content).digest('hex')
const game = 'a game of our own '.repeat(5000)
const nesHeader = Buffer.concat([Buffer.from('NES\x1a'), Buffer.alloc(12)])
const nesGame = Buffer.concat([nesHeader, Buffer.from(game)])

test('the rules of the console apply, in a zip as outside', async () => {
  expect(await hashFile(fileCreate('game.nes', nesGame), 'NES')).toBe(md5Of(game))
  const zip = await zipCreate({
    'read me.txt': 'hello',
    'disk.nes/': '',
    'games/GAME.NES': nesGame,
    'two.nes': 'second',
  })
  expect(await hashFile(fileCreate('game.ZIP', zip), 'NES')).toBe(md5Of(game))
  expect(await hashFile(fileCreate('game.7z', zip), 'GB')).toBe(md5Of(zip))
  expect(await hashFile(fileCreate('game.wsc', game), 'WONDERSWANC')).toBe(md5Of(game))
})

test('no game, no hash', async () => {
  expect(await hashFile(join(folder, 'missing.nes'), 'NES')).toBeNull()
  expect(await hashFile(fileCreate('pictures.zip', await zipCreate({ 'box/front.png': 'x' })), 'NES')).toBeNull()
  expect(await hashFile(fileCreate('game.col', game), 'COLECOVISION')).toBeNull()
  expect(await hashFile(fileCreate('disc.bin', game), 'PS1')).toBeNull()
})

/** A zip whose directory says something else about its only entry than is true. */
async function zipPatched(patch: (directoryEntry: Buffer) => void): Promise<Buffer> {
  const zip = await zipCreate({ 'game.nes': game })
  patch(zip.subarray(zip.indexOf('PK\x01\x02')))
  return zip
}

test.each([
  ['claims 4 GB', (entry: Buffer) => entry.writeUInt32LE(0xfffffff0, 24), 'claims to hold 4294967280 bytes'],
  ['grows larger than it claims', (entry: Buffer) => entry.writeUInt32LE(100, 24), 'larger than 100 bytes'],
  ['lies behind the end of its zip', (entry: Buffer) => entry.writeUInt32LE(0xfffffff0, 42), 'No 30 bytes'],
  ['is packed in an unknown way', (entry: Buffer) => entry.writeUInt16LE(99, 10), 'unknown way'],
])('an entry that %s is refused', async (name, patch, message) => {
  await expect(readRomFileBytes(fileCreate(`${name}.zip`, await zipPatched(patch)))).rejects.toThrow(message)
})

test('what is no readable zip or no file at all is an error that can be caught', async () => {
  await expect(hashFile(fileCreate('broken.zip', 'no zip'), 'NES')).rejects.toThrow('not a zip file')
  // The directory of this one would begin at a place that no number can hold.
  const locator = Buffer.concat([Buffer.from('PK\x06\x07'), Buffer.alloc(4), Buffer.alloc(8, 0xff), Buffer.alloc(4)])
  const end = Buffer.concat([Buffer.from('PK\x05\x06'), Buffer.alloc(18)])
  await expect(hashFile(fileCreate('absurd.zip', Buffer.concat([locator, end])), 'NES')).rejects.toThrow('No 56 bytes')
  await expect(hashFile(folder, 'NES')).rejects.toThrow('is no file')
})
