/*
 * Feeds the PS3 scanner with installed game folders and with disc images built in memory, and
 * checks records and warnings. Damaged images are made by overwriting four bytes of a good one, so
 * that each case breaks a single place. The expected messages tell apart which check of the reader
 * stopped it.
 */
import { expect, test } from 'vitest'
import { isoCreate } from '../testing/isoCreate'
import { libraryScan } from '../testing/libraryScan'
import { paramSfoCreate } from '../testing/paramSfoCreate'
import { GameScannerPs3 } from './GameScannerPs3'

const scan = (files: Record<string, string | Buffer>) =>
  libraryScan(GameScannerPs3, { code: 'PS3', validExtensions: ['iso'] }, files)

const sfo = paramSfoCreate({ PARENTAL_LEVEL: 3, TITLE: 'Star Quést', TITLE_ID: 'VNTR00001' })

/**
 * Writes value as four little-endian bytes, at bytes after the first occurrence of search; at may
 * be negative. It works on a copy, so the image passed in can be used again as the good one.
 */
function patched(bytes: Buffer, at: number, value: number, search = ''): Buffer {
  const copy = Buffer.from(bytes)
  copy.writeUInt32LE(value, copy.indexOf(search) + at)
  return copy
}

// Folder c has its program in a lower-case usrdir, which gives neither a game nor a warning, and
// its movie is not taken for a disc image either. Folder d is in the right place but lacks a
// PARAM.SFO, hence the one warning.
test('an installed game is its program, with the title and id of its PARAM.SFO', async () => {
  const { found, warnings } = await scan({
    'a/PS3_GAME/PARAM.SFO': sfo,
    'a/PS3_GAME/USRDIR/eboot.bin': '',
    'a/PS3_GAME/USRDIR/other.iso': '',
    'a/PS3_GAME/USRDIR/data/movie.iso': '',
    'b/PARAM.SFO': paramSfoCreate({ TITLE_ID: 'VNTR00002' }),
    'b/USRDIR/EBOOT.BIN': '',
    'c/PARAM.SFO': sfo,
    'c/usrdir/EBOOT.BIN': '',
    'c/usrdir/data/movie.iso': '',
    'd/USRDIR/EBOOT.BIN': '',
  })
  const common = { folderId: 'f', systemCode: 'PS3' }
  expect(found).toEqual([
    { ...common, path: 'a/PS3_GAME/USRDIR/eboot.bin', title: 'Star Quést', catalogId: 'VNTR00001' },
    { ...common, path: 'b/USRDIR/EBOOT.BIN', title: '', catalogId: 'VNTR00002' },
  ])
  expect(warnings).toEqual([expect.stringMatching(/^\[Ps3Scanner\] Failed to parse SFO at \/d\/PARAM.SFO: ENOENT/)])
})

test('a disc image carries the same; what it does not tell comes from its name', async () => {
  // At 33 bytes plus the name, 80 directory records need more than 4,000 bytes, so the root folder
  // spans several sectors of 2048 bytes. The plain file PS3_GAME;1 shares its name with the folder
  // that has to be found.
  const manyFiles = Object.fromEntries(Array.from({ length: 80 }, (_, at) => [`FILE-${at}-WITH-A-LONG-NAME`, sfo]))
  const game = { 'param.sfo;1': sfo, USRDIR: { 'EBOOT.BIN;1': Buffer.from('x') } }
  const { found, warnings } = await scan({
    '1.iso': isoCreate({ ...manyFiles, 'PS3_GAME;1': sfo, PS3_GAME: game }),
    'Nova (EU) [b].iso': isoCreate({ PS3_GAME: { 'PARAM.SFO': paramSfoCreate({ TITLE: '', TITLE_ID: 'VNTR00003' }) } }),
    'Orbit (EU).iso': isoCreate({ PS3_GAME: { 'PARAM.SFO': {} } }),
    'Pulsar (EU).iso': 'encrypted',
    '[Quasar].ISO': Buffer.concat([Buffer.alloc(16 * 2048), Buffer.from('\x01CD001')]),
  })
  expect(found.map(({ path, title, catalogId }) => [path, title, catalogId]).sort()).toEqual([
    ['1.iso', 'Star Quést', 'VNTR00001'],
    ['Nova (EU) [b].iso', 'Nova', 'VNTR00003'],
    ['Orbit (EU).iso', 'Orbit', null],
    ['Pulsar (EU).iso', 'Pulsar', null],
    ['[Quasar].ISO', '[Quasar]', null],
  ])
  // Images without a usable PARAM.SFO fall back to their names silently; a warning is for a read
  // that fails.
  expect(warnings).toEqual([])
})

// In ISO 9660 the root folder's record starts 155 bytes after CD001, so 157 hits its position and
// 165 its size. A record's size lies 23 bytes before its name. In the PARAM.SFO, 8 is the start of
// the keys, 16 the number of entries and 22 the format of the first entry.
test.each([
  { fault: 'a folder of 4 GiB', from: 'CD001', at: 165, reason: 'No 4294967295 bytes' },
  { fault: 'a folder behind the end', from: 'CD001', at: 157, reason: 'No 2048 bytes' },
  { fault: 'a PARAM.SFO of 4 GiB', from: 'PARAM.SFO', at: -23, reason: 'No 4294967295 bytes' },
  { fault: 'no PARAM.SFO', from: '\0PSF', at: 0, reason: 'Invalid magic number in header' },
  { fault: 'keys behind the end', from: '\0PSF', at: 8, reason: 'A key has no end' },
  { fault: 'endless entries', from: '\0PSF', at: 16, reason: '4294967295 entries' },
  { fault: 'an unknown format', from: '\0PSF', at: 22, reason: 'Invalid data format in index table entry' },
  { fault: 'a text without end', from: '\0PSF', at: 22, value: 0x0004, reason: 'Unsupported data format' },
])('an image with $fault costs only what it does not tell', async ({ from, at, value = 0xffffffff, reason }) => {
  const image = isoCreate({ PS3_GAME: { 'PARAM.SFO': sfo } })
  const { found, warnings } = await scan({ 'bad.iso': patched(image, at, value, from), 'good.iso': image })
  // The damaged image still gives a game, titled after its file, and the good one beside it is
  // unaffected.
  expect(found.map(({ title }) => title)).toEqual(['bad', 'Star Quést'])
  expect(warnings).toEqual([expect.stringContaining(reason)])
  expect(warnings[0]).toMatch(/^\[Ps3Scanner\] ISO SFO read failed for \/bad.iso: /)
})
