/** A PARAM.SFO file with these keys, in this order. */
export function paramSfoCreate(values: Record<string, string | number>): Buffer {
  const entries = Object.entries(values)
  const keys = Buffer.from(entries.map(([key]) => `${key}\0`).join(''))
  const header = Buffer.alloc(20 + 16 * entries.length)
  const data: Buffer[] = []
  let keyOffset = 0
  let dataOffset = 0
  for (const [at, [key, value]] of entries.entries()) {
    const bytes = typeof value === 'string' ? Buffer.from(`${value}\0`) : Buffer.alloc(4)
    if (typeof value === 'number') bytes.writeUInt32LE(value)
    // Real files reserve more room for texts than they need.
    const room = Buffer.alloc(Math.ceil(bytes.length / 4) * 4 + (typeof value === 'string' ? 8 : 0))
    // The rest of the room stays zero. The text `abc` has 4 bytes with its closing zero and gets a
    // room of 12, and the entry states both numbers.
    bytes.copy(room)
    const entry = 20 + 16 * at
    header.writeUInt16LE(keyOffset, entry)
    header.writeUInt16LE(typeof value === 'string' ? 0x0204 : 0x0404, entry + 2)
    header.writeUInt32LE(bytes.length, entry + 4)
    header.writeUInt32LE(room.length, entry + 8)
    header.writeUInt32LE(dataOffset, entry + 12)
    // Counts characters, while the key table holds UTF-8 bytes, so the offsets fit only for ASCII
    // keys.
    keyOffset += key.length + 1
    dataOffset += room.length
    data.push(room)
  }
  header.write('\0PSF\x01\x01\0\0', 'latin1')
  header.writeUInt32LE(header.length, 8)
  // Key and data offsets in the entries count from the starts of their tables. With two entries,
  // the keys start at 52 and the data right after them.
  header.writeUInt32LE(header.length + keys.length, 12)
  header.writeUInt32LE(entries.length, 16)
  return Buffer.concat([header, keys, ...data])
}
