// Small Switch games for tests, encrypted with a made-up key. The encryption is written out here, block by block, so
// that it tells whether the reader's own way of decrypting is right.
import { createCipheriv } from 'node:crypto'

export const SWITCH_TEST_KEY = Buffer.from(Array.from({ length: 32 }, (_, at) => at * 5 + 1))
export const SWITCH_TEST_KEY_FILE = `other_key = 00\nheader_key = ${SWITCH_TEST_KEY.toString('hex')}\n`

function blockEncrypt(block: Buffer, key: Buffer): Buffer {
  return createCipheriv('aes-128-ecb', key, null).update(block)
}

const xor = (one: Buffer, other: Buffer) => Buffer.from(one.map((byte, at) => byte ^ other[at]))

function tweakNext(tweak: Buffer): Buffer {
  const next = Buffer.from(tweak.map((byte, at) => (byte << 1) | (at ? tweak[at - 1] >> 7 : 0)))
  if (tweak[15] & 0x80) next[0] ^= 0x87
  return next
}

function sectorEncrypt(sector: Buffer, sectorNumber: number, key: Buffer): Buffer {
  const number = Buffer.alloc(16)
  number[15] = sectorNumber
  let tweak = blockEncrypt(number, key.subarray(16))
  const blocks: Buffer[] = []
  for (let at = 0; at < sector.length; at += 16) {
    blocks.push(xor(blockEncrypt(xor(sector.subarray(at, at + 16), tweak), key.subarray(0, 16)), tweak))
    tweak = tweakNext(tweak)
  }
  return Buffer.concat(blocks)
}

/** A Switch archive (NCA) with this title id in hexadecimal digits. */
export function ncaCreate(titleId: string, key = SWITCH_TEST_KEY, magic = 'NCA3'): Buffer {
  const sector = Buffer.alloc(0x200)
  sector.write(magic)
  sector.writeBigUInt64LE(BigInt(`0x${titleId}`), 0x10)
  return Buffer.concat([Buffer.alloc(0x200), sectorEncrypt(sector, 1, key)])
}

/** A downloaded Switch game (NSP). */
export const nspCreate = (files: Record<string, Buffer>) => partitionCreate('PFS0', 24, files)

/** A Switch cartridge (XCI) whose games lie in the partition `secure`, unless another name is given. */
export function xciCreate(files: Record<string, Buffer>, partitionName = 'secure'): Buffer {
  const head = Buffer.alloc(0x200)
  head.write('HEAD', 0x100)
  head.writeBigUInt64LE(0x200n, 0x130)
  const partitions = { update: hfs0Create({}), [partitionName]: hfs0Create(files) }
  return Buffer.concat([head, hfs0Create(partitions)])
}

const hfs0Create = (files: Record<string, Buffer>) => partitionCreate('HFS0', 64, files)

function partitionCreate(magic: string, entrySize: number, files: Record<string, Buffer>): Buffer {
  const names = Buffer.from(
    Object.keys(files)
      .map((name) => `${name}\0`)
      .join(''),
  )
  const fixed = Buffer.alloc(16)
  fixed.write(magic)
  fixed.writeUInt32LE(Object.keys(files).length, 4)
  fixed.writeUInt32LE(names.length, 8)
  let offset = 0
  const entries = Object.entries(files).map(([name, content]) => {
    const entry = Buffer.alloc(entrySize)
    entry.writeBigUInt64LE(BigInt(offset))
    entry.writeUInt32LE(names.indexOf(`${name}\0`), 16)
    offset += content.length
    return entry
  })
  return Buffer.concat([fixed, ...entries, names, ...Object.values(files)])
}
