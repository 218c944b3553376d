import { PassThrough, type Writable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { promisify } from 'node:util'
import { crc32, createInflateRaw, inflateRaw } from 'node:zlib'
import {
  type Entry,
  fromRandomAccessReaderPromise,
  getFileNameLowLevel,
  RandomAccessReader,
  validateFileName,
  type ZipFile,
} from 'yauzl'
import { BinaryFile } from './BinaryFile'

const inflate = promisify(inflateRaw)

const STORED = 0
const DEFLATED = 8
const PIECE_LENGTH = 64 * 1024
/** Each piece goes through another thread and back, which takes longer than unpacking a small one. */
const UNPACK_PIECE_LENGTH = 1024 * 1024

/** Reads a zip archive. Sizes and offsets in it may be wrong, so each is checked before it is used. */
export class ZipArchive {
  private constructor(
    private readonly file: BinaryFile,
    private readonly zip: ZipFile,
  ) {}

  static use<Result>(path: string, read: (archive: ZipArchive) => Promise<Result>): Promise<Result> {
    return BinaryFile.use(path, async (file) => {
      const options = { autoClose: false, decodeStrings: false }
      const zip = await fromRandomAccessReaderPromise(new PieceReader(file), file.size, options)
      return read(new ZipArchive(file, zip))
    })
  }

  /**
   * Files and folders in the order of the archive's directory; a folder's name ends with a slash. Can be called once.
   */
  async *entries(): AsyncGenerator<Entry> {
    for await (const entry of this.zip.eachEntry()) {
      entry.fileName = getFileNameLowLevel(entry.generalPurposeBitFlag, entry.fileNameRaw, entry.extraFields, false)
      // A game can be called "X: Part 2", which names no drive.
      const fault = validateFileName(entry.fileName.replace(/^[a-z]:(?!\/)/i, ''))
      if (fault) throw new Error(fault)
      yield entry
    }
  }

  async entryRead(entry: Entry, bytesMax: number): Promise<Buffer> {
    const { fileName, compressedSize, uncompressedSize, compressionMethod } = entry
    if (uncompressedSize > bytesMax) throw new Error(`${fileName} claims to hold ${uncompressedSize} bytes`)
    const packed = await this.file.bytesRead(await this.dataStartGet(entry), compressedSize, bytesMax)
    if (compressionMethod === STORED) return packed
    const bytes = await inflate(packed, { maxOutputLength: Math.max(uncompressedSize, 1) })
    if (bytes.length !== uncompressedSize) throw new Error(`${fileName} holds only ${bytes.length} bytes`)
    return bytes
  }

  /** Unpacks an entry of any size into the stream. Fails when it does not hold what the archive's directory says. */
  async entryWrite(entry: Entry, target: Writable, onPiece: (length: number) => void): Promise<void> {
    const { fileName, compressionMethod, uncompressedSize } = entry
    const start = await this.dataStartGet(entry)
    let length = 0
    let checksum = 0
    await pipeline(
      this.packedRead(start, entry.compressedSize),
      compressionMethod === STORED
        ? new PassThrough()
        : createInflateRaw({ chunkSize: Math.min(Math.max(uncompressedSize, PIECE_LENGTH), UNPACK_PIECE_LENGTH) }),
      async function* (pieces: AsyncIterable<Buffer>) {
        for await (const piece of pieces) {
          length += piece.length
          if (length > uncompressedSize) throw new Error(`${fileName} holds more than ${uncompressedSize} bytes`)
          checksum = crc32(piece, checksum)
          onPiece(piece.length)
          yield piece
        }
        if (length !== uncompressedSize || checksum !== entry.crc32) throw new Error(`${fileName} is damaged`)
      },
      target,
    )
  }

  private async *packedRead(start: number, length: number): AsyncGenerator<Buffer> {
    for (let done = 0; done < length; done += UNPACK_PIECE_LENGTH)
      yield await this.file.bytesRead(start + done, Math.min(UNPACK_PIECE_LENGTH, length - done))
  }

  private async dataStartGet(entry: Entry): Promise<number> {
    const { fileName, compressionMethod } = entry
    if (entry.isEncrypted()) throw new Error(`${fileName} is encrypted`)
    if (compressionMethod !== STORED && compressionMethod !== DEFLATED)
      throw new Error(`${fileName} is packed in an unknown way (${compressionMethod})`)
    return (await this.zip.readLocalFileHeaderPromise(entry, { minimal: true })).fileDataStart
  }
}

/**
 * Reads the archive's directory in large pieces for yauzl, which asks for two small ones for each entry. An offset
 * outside the file fails here: the error that the file system throws for it could not be caught.
 */
class PieceReader extends RandomAccessReader {
  private piece: Buffer = Buffer.alloc(0)
  private pieceStart = 0

  constructor(private readonly file: BinaryFile) {
    super()
  }

  override read(
    target: Buffer,
    offset: number,
    length: number,
    position: number,
    callback: (error: Error | null) => void,
  ) {
    this.pieceLoad(position, length).then(() => {
      this.piece.copy(target, offset, position - this.pieceStart, position - this.pieceStart + length)
      callback(null)
    }, callback)
  }

  private async pieceLoad(position: number, length: number) {
    const isHeld = position >= this.pieceStart && position + length <= this.pieceStart + this.piece.length
    if (isHeld) return
    const lengthWanted = Math.max(length, Math.min(PIECE_LENGTH, this.file.size - position))
    this.piece = await this.file.bytesRead(position, lengthWanted)
    this.pieceStart = position
  }
}
