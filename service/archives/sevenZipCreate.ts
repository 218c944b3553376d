import { crc32 } from 'node:zlib'
import type { ArchiveFiles } from './zipCreate'

/** The format's own numbers: the first byte tells by its leading ones how many bytes follow. */
function number(value: number): number[] {
  let first = 0
  let mask = 0x80
  const rest: number[] = []
  let left = value
  for (let i = 0; i < 8; i++) {
    if (left < mask) return [first | left, ...rest]
    rest.push(left & 0xff)
    left = Math.floor(left / 256)
    first |= mask
    mask >>= 1
  }
  return [first, ...rest]
}

const uint32 = (value: number) => {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32LE(value >>> 0)
  return [...bytes]
}

/** A 7z archive whose files are stored as they are. */
export function sevenZipCreate(files: ArchiveFiles): Buffer {
  const contents = Object.values(files)
  const packed = Buffer.concat(contents)
  const names = Buffer.from(`${Object.keys(files).join('\0')}\0`, 'utf16le')
  // Sections in the order that the format asks for; each begins with its number and ends with 0.
  const header = Buffer.from([
    ...[0x01, 0x04],
    ...[0x06, ...number(0), ...number(1), 0x09, ...number(packed.length), 0x00],
    // One folder with one coder: 0, which copies.
    ...[0x07, 0x0b, ...number(1), 0x00, ...number(1), 0x01, 0x00, 0x0c, ...number(packed.length), 0x00],
    ...[0x08, 0x0d, ...number(contents.length)],
    ...(contents.length > 1 ? [0x09, ...contents.slice(0, -1).flatMap((bytes) => number(bytes.length))] : []),
    ...[0x0a, 0x01, ...contents.flatMap((bytes) => uint32(crc32(bytes))), 0x00, 0x00],
    ...[0x05, ...number(contents.length), 0x11, ...number(names.length + 1), 0x00, ...names, 0x00, 0x00],
  ])
  const start = Buffer.alloc(20)
  start.writeBigUInt64LE(BigInt(packed.length), 0)
  start.writeBigUInt64LE(BigInt(header.length), 8)
  start.writeUInt32LE(crc32(header), 16)
  const signature = Buffer.from([0x37, 0x7a, 0xbc, 0xaf, 0x27, 0x1c, 0, 4, ...uint32(crc32(start))])
  return Buffer.concat([signature, start, packed, header])
}
