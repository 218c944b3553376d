/*
 * Checks that `discGameIdRead` finds a game's id for a system and a path. The helpers build small
 * images in memory with just a few header fields filled in. Each test writes such bytes to a
 * temporary folder, reads the id back and compares it.
 */
import { join } from 'node:path'
import { deflateRawSync } from 'node:zlib'
import { expect, test } from 'vitest'
import type { SystemCodeType } from '../../common/enumerations'
import { fileWrite, folderTemporary } from '../../tests/support/temporaryFiles'
import { isoCreate } from '../testing/isoCreate'
import { paramSfoCreate } from '../testing/paramSfoCreate'
import { discGameIdRead } from './discGameId'

const pspImage = isoCreate({ PSP_GAME: { 'PARAM.SFO': paramSfoCreate({ DISC_ID: 'ULUS10064', TITLE: 'Hero' }) } })
const ps3Sfo = paramSfoCreate({ TITLE_ID: 'BLUS30001' })

/** Every other block is stored as it is, as packers do with those that would grow. */
function csoCreate(image: Buffer): Buffer {
  const blocks = Array.from({ length: image.length / 2048 }, (_, at) => image.subarray(at * 2048, (at + 1) * 2048))
  const packed = blocks.map((block, at) => (at % 2 ? block : deflateRawSync(block)))
  // The index has one entry more than there are blocks: the last one tells where the final block
  // ends.
  const head = Buffer.alloc(24 + 4 * (blocks.length + 1))
  head.write('CISO')
  head.writeUInt32LE(image.length, 8)
  head.writeUInt32LE(2048, 16)
  let offset = head.length
  for (const [at, block] of [...packed, Buffer.alloc(0)].entries()) {
    // The top bit marks a block stored as it is. With three blocks the end entry has the odd index
    // 3, so the length check keeps the bit off it. Adding keeps the number positive, where `|`
    // would make it negative and the write would throw.
    head.writeUInt32LE(offset + (at % 2 && at < blocks.length ? 0x80000000 : 0), 24 + 4 * at)
    offset += block.length
  }
  return Buffer.concat([head, ...packed])
}

function pbpCreate(sfo: Buffer): Buffer {
  const head = Buffer.alloc(40)
  head.write('\0PBP', 'latin1')
  head.writeUInt32LE(40, 8)
  // The offset of the next section, which also marks where the SFO ends.
  head.writeUInt32LE(40 + sfo.length, 12)
  return Buffer.concat([head, sfo])
}

/**
 * `start` is where the disc header lies: 0 in a plain image, further in for a container.
 */
function gameCubeImageCreate(start: number): Buffer {
  const image = Buffer.alloc(start + 0x100)
  image.write('GHRE01', start)
  image.writeUInt32BE(0xc2339f3d, start + 0x1c)
  return image
}

// The last row has an id in its name but only zeros inside, so null shows that the name is not
// used.
test.each<[SystemCodeType, string, Buffer, string | null]>([
  ['PSP', 'Hero.iso', pspImage, 'ULUS10064'],
  ['PSP', 'Hero.cso', csoCreate(pspImage), 'ULUS10064'],
  ['PSP', 'EBOOT.PBP', pbpCreate(paramSfoCreate({ DISC_ID: 'NPUH10001' })), 'NPUH10001'],
  ['PS3', 'Hero.iso', isoCreate({ PS3_GAME: { 'PARAM.SFO': ps3Sfo } }), 'BLUS30001'],
  ['GCUBE', 'Hero.iso', gameCubeImageCreate(0), 'GHRE01'],
  ['GCUBE', 'Hero.rvz', gameCubeImageCreate(0x58), 'GHRE01'],
  ['GCUBE', 'Hero.ciso', gameCubeImageCreate(0x8000), 'GHRE01'],
  ['GCUBE', 'Hero.dol', Buffer.alloc(100), null],
  ['PSP', 'ULUS10064.iso', Buffer.alloc(100), null],
])('the id of a game for %s in %s', async (systemCode, name, bytes, id) => {
  expect(await discGameIdRead(systemCode, fileWrite(join(folderTemporary(), name), bytes))).toBe(id)
})

test('an installed PS3 game tells its id beside its program', async () => {
  const folder = folderTemporary()
  fileWrite(join(folder, 'game/PARAM.SFO'), ps3Sfo)
  expect(await discGameIdRead('PS3', fileWrite(join(folder, 'game/USRDIR/EBOOT.BIN')))).toBe('BLUS30001')
})
