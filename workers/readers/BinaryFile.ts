import { closeSync, constants, fstatSync, open, read } from 'node:fs'
import { promisify } from 'node:util'

const fileOpen = promisify(open)
const fileRead = promisify(read)

// All tables and headers that the readers need are smaller. A greater length comes from a broken file.
const READ_LIMIT = 16 * 1024 * 1024
// Without O_NONBLOCK, opening a named pipe among the games would wait for ever.
const OPEN_FLAGS = constants.O_RDONLY | (constants.O_NONBLOCK ?? 0)

/**
 * A game file opened for reading pieces of it. Where a piece lies and how long it is often comes from the file itself,
 * so a piece that the file cannot hold is refused before any memory is taken for it.
 */
export class BinaryFile {
  private constructor(
    private readonly descriptor: number,
    readonly path: string,
    readonly size: number,
  ) {}

  // `fstat` and `close` are synchronous, as a scan opens tens of thousands of small files: sending these quick calls
  // through the thread pool took a third of the scan's time.
  static async use<Result>(path: string, read: (file: BinaryFile) => Promise<Result>): Promise<Result> {
    const descriptor = await fileOpen(path, OPEN_FLAGS)
    try {
      const info = fstatSync(descriptor)
      if (!info.isFile()) throw new Error(`${path} is no file`)
      return await read(new BinaryFile(descriptor, path, info.size))
    } finally {
      closeSync(descriptor)
    }
  }

  /** Fails unless the file holds all of the bytes. The buffer shares its memory with no other. */
  async bytesRead(offset: number, length: number, lengthMax = READ_LIMIT): Promise<Buffer> {
    const isInside = offset >= 0 && length >= 0 && offset + length <= this.size
    if (!isInside) throw new Error(`No ${length} bytes at ${offset} in a file of ${this.size}`)
    if (length > lengthMax) throw new Error(`${length} bytes are more than the ${lengthMax} that are read at most`)
    const bytes = Buffer.alloc(length)
    const { bytesRead } = await fileRead(this.descriptor, bytes, 0, length, offset)
    if (bytesRead < length) throw new Error(`The file ended after ${offset + bytesRead} bytes`)
    return bytes
  }

  /** Fills up with zeros past the end of the file: small files can lack the unused rest of a header. */
  async bytesReadPadded(offset: number, length: number): Promise<Buffer> {
    const start = Math.min(offset, this.size)
    return Buffer.concat([await this.bytesRead(start, Math.min(length, this.size - start))], length)
  }
}
