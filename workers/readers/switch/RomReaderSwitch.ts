// Reads the title id of a Switch game. It stands in the encrypted header of the archives (NCA) that a game consists of,
// be it a download (NSP) or a cartridge (XCI), so it takes the player's own key file to read it.
import { createDecipheriv } from 'node:crypto'
import { logger } from '../../protocol/logger'
import { BinaryFile } from '../BinaryFile'
import { HFS0, type PartitionEntry, PFS0, partitionRead } from './partition'
import { headerKeyRead, type ProdKeysEnvironment, prodKeysCandidatePaths, prodKeysPathFind } from './prodKeys'

type TitleIdRead = (file: BinaryFile, headerKey: Buffer) => Promise<string | null>

const NCA_MAGICS = ['NCA3', 'NCA2', 'NCA0']
const SECTOR_SIZE = 0x200
// With the right key the first archive tells the title id, so a file with more archives than this is broken.
const ARCHIVES_TRIED_MAX = 100

const titleIdReads = new Map<string, TitleIdRead>([
  ['nca', (file, headerKey) => titleIdOfArchive(file, 0, headerKey)],
  ['nsp', async (file, headerKey) => titleIdOfPartition(file, await partitionRead(file, 0, PFS0), headerKey)],
  ['xci', titleIdOfCartridge],
])

/** Where a file's path can contain the title id, the likeliest place first. */
const PATH_PATTERNS = [/(?<=\[)01[\da-f]{14}(?=\])/i, /(?<![\da-f])01[\da-f]{14}(?![\da-f])/i, /\b[\da-f]{16}\b/i]

export class RomReaderSwitch {
  constructor(
    private readonly filePath: string,
    private readonly preferredProdKeysPath: string | null = null,
    private readonly environment: ProdKeysEnvironment = {},
  ) {}

  /**
   * Null for a file that is no Switch game. Without a key file there is no id: the game is then matched by its title.
   */
  async headerRead(): Promise<{ titleId: string | null } | null> {
    const extension = this.filePath.slice(this.filePath.lastIndexOf('.') + 1).toLowerCase()
    const titleIdRead = titleIdReads.get(extension)
    if (!titleIdRead) return null
    const prodKeysPath = await prodKeysPathFind(prodKeysCandidatePaths(this.preferredProdKeysPath, this.environment))
    if (!prodKeysPath) {
      logger.warn(`[SwitchReader] Missing prod.keys; falling back to title matching for ${this.filePath}`)
      return { titleId: null }
    }
    const headerKey = await headerKeyRead(prodKeysPath)
    const titleId = headerKey && (await this.titleIdGet(titleIdRead, headerKey, extension.toUpperCase()))
    return { titleId: titleId ?? titleIdFromPath(this.filePath) }
  }

  private async titleIdGet(titleIdRead: TitleIdRead, headerKey: Buffer, format: string): Promise<string | null> {
    try {
      const titleId = await BinaryFile.use(this.filePath, (file) => titleIdRead(file, headerKey))
      if (titleId) logger.info(`[SwitchReader] Extracted titleId from ${format}: ${titleId} :: ${this.filePath}`)
      return titleId
    } catch (error) {
      logger.warn(`[SwitchReader] ${format} read failed: ${this.filePath} :: ${(error as Error).message}`)
      return null
    }
  }
}

async function titleIdOfCartridge(file: BinaryFile, headerKey: Buffer): Promise<string | null> {
  const head = await file.bytesRead(0, SECTOR_SIZE)
  if (head.toString('latin1', 0x100, 0x104) !== 'HEAD') return null
  const partitions = await partitionRead(file, Number(head.readBigUInt64LE(0x130)), HFS0)
  const secure = partitions.find(({ name }) => name === 'secure')
  return secure ? titleIdOfPartition(file, await partitionRead(file, secure.offset, HFS0), headerKey) : null
}

/** The archive with the title's metadata is read first. Any other archive of the game holds the id as well. */
async function titleIdOfPartition(
  file: BinaryFile,
  entries: readonly PartitionEntry[],
  headerKey: Buffer,
): Promise<string | null> {
  const archives = entries.filter(({ name, offset }) => name.endsWith('.nca') && offset + 2 * SECTOR_SIZE <= file.size)
  const isDescription = ({ name }: PartitionEntry) => name.endsWith('.cnmt.nca')
  const ordered = [...archives.filter(isDescription), ...archives.filter((archive) => !isDescription(archive))]
  for (const { offset } of ordered.slice(0, ARCHIVES_TRIED_MAX)) {
    const titleId = await titleIdOfArchive(file, offset, headerKey)
    if (titleId) return titleId
  }
  return null
}

async function titleIdOfArchive(file: BinaryFile, offset: number, headerKey: Buffer): Promise<string | null> {
  const sector = sectorDecrypt(await file.bytesRead(offset + SECTOR_SIZE, SECTOR_SIZE), 1, headerKey)
  if (NCA_MAGICS.includes(sector.toString('latin1', 0, 4)))
    return sector.readBigUInt64LE(0x10).toString(16).padStart(16, '0').toUpperCase()
  const magic = sector.readUInt32LE(0).toString(16)
  logger.warn(`[SwitchReader] NCA magic mismatch: 0x${magic} (expected NCA3/NCA2/NCA0)`)
  return null
}

/** AES-128-XTS, except that these files store the sector number in big-endian order. */
function sectorDecrypt(sector: Buffer, sectorNumber: number, headerKey: Buffer): Buffer {
  const tweak = Buffer.alloc(16)
  tweak.writeUInt32BE(sectorNumber, 12)
  return createDecipheriv('aes-128-xts', headerKey, tweak).update(sector)
}

function titleIdFromPath(path: string): string | null {
  for (const pattern of PATH_PATTERNS) {
    const found = pattern.exec(path)
    if (found) return found[0].toUpperCase()
  }
  return null
}
