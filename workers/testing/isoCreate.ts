// Small disc images (ISO 9660) for tests.
const SECTOR_SIZE = 2048
/**
 * Sectors 0 to 15 stay zero and the two descriptors fill 16 and 17, so content starts at 18.
 */
const FIRST_FREE_SECTOR = 18

export type IsoFiles = { [name: string]: Buffer | IsoFiles }

/** A disc image with these files and folders. Names are written as given; real images write `NAME.EXT;1`. */
export function isoCreate(files: IsoFiles): Buffer {
  const sectors: Buffer[] = []
  let nextSector = FIRST_FREE_SECTOR

  /** Returns the directory record that points at the bytes. */
  function place(name: string, bytes: Buffer, isFolder: boolean): Buffer {
    // The record must be made before `nextSector` moves on, as it points at the first sector of
    // these bytes.
    const record = recordCreate(name, nextSector, bytes.length, isFolder)
    const numSectors = Math.ceil(bytes.length / SECTOR_SIZE)
    // Zeros fill up the last sector, so 3000 bytes take 2 sectors with 1096 zeros. Empty files
    // take no sector.
    sectors.push(bytes, Buffer.alloc(numSectors * SECTOR_SIZE - bytes.length))
    nextSector += numSectors
    return record
  }

  function folderPlace(name: string, content: IsoFiles): Buffer {
    // Children are placed before their folder, because the folder's bytes hold their records.
    // After this, `nextSector` is where the folder itself will lie.
    const records = Object.entries(content).map(([childName, child]) =>
      Buffer.isBuffer(child) ? place(childName, child, false) : folderPlace(childName, child),
    )
    const own = (length: number) => ['\0', '\x01'].map((dots) => recordCreate(dots, nextSector, length, true))
    // A record's size does not depend on the length written in it, so a first packing with 0 gives
    // the real length.
    const { length } = recordsPack([...own(0), ...records])
    return place(name, recordsPack([...own(length), ...records]), true)
  }

  const root = folderPlace('\0', files)
  const descriptors = Buffer.alloc(2 * SECTOR_SIZE)
  descriptors.write('\x01CD001\x01', 'latin1')
  descriptors.fill(' ', 8, 72)
  // With everything placed, `nextSector` equals the number of sectors in the whole image.
  bothEndiansWrite(descriptors, nextSector, 80)
  for (const [at, value] of [
    [120, 1],
    [124, 1],
    [128, SECTOR_SIZE],
  ]) {
    descriptors.writeUInt16LE(value, at)
    descriptors.writeUInt16BE(value, at + 2)
  }
  root.copy(descriptors, 156)
  descriptors.write('\xffCD001\x01', SECTOR_SIZE, 'latin1')
  return Buffer.concat([Buffer.alloc(16 * SECTOR_SIZE), descriptors, ...sectors])
}

function recordCreate(name: string, sector: number, length: number, isFolder: boolean): Buffer {
  // Records have even lengths: a name of 4 characters gives 37, rounded up to 38.
  const record = Buffer.alloc(Math.ceil((33 + name.length) / 2) * 2)
  record[0] = record.length
  bothEndiansWrite(record, sector, 2)
  bothEndiansWrite(record, length, 10)
  record[25] = isFolder ? 2 : 0
  record[28] = 1
  record[31] = 1
  record[32] = name.length
  record.write(name, 33, 'latin1')
  return record
}

/** No record crosses the end of a sector. */
function recordsPack(records: readonly Buffer[]): Buffer {
  const packed: Buffer[] = []
  let size = 0
  for (const record of records) {
    // At size 2030, a record of 38 bytes does not fit in the 18 left, so it starts at 2048.
    const sectorLeft = SECTOR_SIZE - (size % SECTOR_SIZE)
    if (record.length > sectorLeft) {
      packed.push(Buffer.alloc(sectorLeft))
      size += sectorLeft
    }
    packed.push(record)
    size += record.length
  }
  return Buffer.concat(packed, Math.ceil(size / SECTOR_SIZE) * SECTOR_SIZE)
}

function bothEndiansWrite(bytes: Buffer, value: number, at: number) {
  bytes.writeUInt32LE(value, at)
  bytes.writeUInt32BE(value, at + 4)
}
