import { crc32 } from 'node:zlib'

/** Names may hold folders ("core/core.js"). */
export type ArchiveFiles = Record<string, Buffer>

/** A zip archive whose files are stored as they are. */
export function zipCreate(files: ArchiveFiles): Buffer {
  const parts: Buffer[] = []
  const directory: Buffer[] = []
  let offset = 0
  for (const [fileName, bytes] of Object.entries(files)) {
    const name = Buffer.from(fileName)
    // Version, flags (names are UTF-8), method 0 (stored), time, date, checksum, both sizes, lengths of name and extra.
    const common = Buffer.alloc(26)
    common.writeUInt16LE(20, 0)
    common.writeUInt16LE(0x0800, 2)
    common.writeUInt16LE(0x5821, 8)
    common.writeUInt32LE(crc32(bytes), 10)
    common.writeUInt32LE(bytes.length, 14)
    common.writeUInt32LE(bytes.length, 18)
    common.writeUInt16LE(name.length, 22)
    const place = Buffer.alloc(14)
    // The upper half holds the rights that a file gets on Linux and macOS.
    place.writeUInt32LE((0o100755 << 16) >>> 0, 6)
    place.writeUInt32LE(offset, 10)
    const local = Buffer.concat([Buffer.from('PK\x03\x04', 'latin1'), common, name, bytes])
    directory.push(Buffer.from('PK\x01\x02', 'latin1'), Buffer.from([20, 3]), common, place, name)
    parts.push(local)
    offset += local.length
  }
  const end = Buffer.alloc(18)
  const count = Object.keys(files).length
  const size = directory.reduce((sum, part) => sum + part.length, 0)
  end.writeUInt16LE(count, 4)
  end.writeUInt16LE(count, 6)
  end.writeUInt32LE(size, 8)
  end.writeUInt32LE(offset, 12)
  return Buffer.concat([...parts, ...directory, Buffer.from('PK\x05\x06', 'latin1'), end])
}
