/*
 * Builds small Wii files byte by byte and checks the id, title and warnings that GameScannerWii
 * gets from them. bytesAt lays out the pieces, wadCreate uses it for the one format with computed
 * offsets, and a single scan reads all files together, so that a bad file would show if it harmed
 * a good one.
 */
import { expect, test } from 'vitest'
import { libraryScan } from '../testing/libraryScan'
import { GameScannerWii } from './GameScannerWii'

/** A buffer with these pieces at their offsets, and zeros between them. */
function bytesAt(pieces: Record<number, string | Buffer>): Buffer {
  // Strings become UTF-8, so a character up to \x7f takes one byte. The buffer ends with the piece
  // that reaches furthest: for disc that is 32 + 13 = 45.
  const places = Object.entries(pieces).map(([at, piece]) => ({ at: Number(at), bytes: Buffer.from(piece) }))
  const whole = Buffer.alloc(Math.max(...places.map(({ at, bytes }) => at + bytes.length)))
  for (const { at, bytes } of places) bytes.copy(whole, at)
  return whole
}

/**
 * The id is at 0 and the title at 32. The zero byte in the title is dropped, while the outer
 * spaces stay.
 */
const disc = bytesAt({ 0: 'RVNE01', 32: ' Star\0 Quest ' })

/** Headers of 32, certificates of 100, a ticket of 700, metadata of 500 and data of 65 bytes. */
function wadCreate(gameCode: string, maker = '7Q') {
  // Fields that are not set below hold 0xff, so a size read from the wrong place would be huge.
  const head = Buffer.alloc(0x1c, 0xff)
  for (const [at, size] of [
    [0, 32],
    [8, 100],
    [16, 700],
    [20, 500],
    [24, 65],
  ])
    head.writeUInt32BE(size, at)
  // Parts start at multiples of 64: 32 takes 64 and 100 takes 128, which puts the ticket at 192,
  // the metadata at 896 and the banner at 1536.
  const ticket = 64 + 128
  const metadata = ticket + 704
  const banner = metadata + 512 + 128
  // swap16 turns the text into big-endian UTF-16. What follows the zero character must not reach
  // the title.
  const title = Buffer.from(' Nóva  \0 rest', 'utf16le').swap16()
  return bytesAt({ 0: head, [ticket + 0x1e0]: gameCode, [metadata + 0x198]: maker, [banner + 0x9c]: title })
}

test('each format tells id and title; a file that does not goes by its name and harms no other', async () => {
  const { found, warnings } = await libraryScan(
    GameScannerWii,
    { code: 'WII', validExtensions: ['iso', 'wbfs', 'wad', 'rvz'] },
    {
      'a.iso': disc,
      'b.WBFS': bytesAt({ 0: 'WBFS', 8: '\x09\x01', 512: disc }),
      'c.wad': wadCreate('WVNE'),
      'd Nova (EU).rvz': disc,
      'e Orbit (EU).wbfs': 'WBFX',
      'f Pulsar [b].wbfs': bytesAt({ 0: 'WBFS', 8: '\x7f' }),
      'g.wad': wadCreate('\0\0\0\x02'),
      'i.wad': wadCreate('WVNE', '\0\x01'),
      '[h].iso': '',
    },
  )
  // In b the byte 9 means sectors of 2^9 = 512 bytes, where its disc lies. The .rvz holds a
  // readable disc but still goes by its name.
  expect(found.map(({ path, title, catalogId }) => [path, title, catalogId]).sort()).toEqual([
    ['[h].iso', '[h]', null],
    ['a.iso', ' Star Quest ', 'RVNE01'],
    ['b.WBFS', ' Star Quest ', 'RVNE01'],
    ['c.wad', 'Nóva', 'WVNE7Q'],
    ['d Nova (EU).rvz', 'd Nova', null],
    ['e Orbit (EU).wbfs', 'e Orbit', null],
    ['f Pulsar [b].wbfs', 'f Pulsar', null],
    ['g.wad', 'g', null],
    ['i.wad', 'Nóva', 'WVNE\x01'],
  ])
  expect(warnings.sort()).toEqual([
    '[WiiScanner] Header read failed for /e Orbit (EU).wbfs: Not a valid WBFS file (invalid magic). Found: 58464257, Expected: 53464257',
    '[WiiScanner] Header read failed for /f Pulsar [b].wbfs: Not a valid WBFS file (sector size 2^127)',
    '[WiiScanner] Header read failed for /g.wad: The header holds no game id',
  ])
})
