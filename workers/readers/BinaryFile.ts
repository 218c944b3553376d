import { closeSync, constants, fstatSync, open, read } from 'node:fs'
import { promisify } from 'node:util'

const fileOpen = promisify(open)
const fileRead = promisify(read)

// No table or header that the readers need is larger; a length above it comes from a broken file.
const READ_LIMIT = 16 * 1024 * 1024
// A pipe that lies among the games would keep a plain opening waiting for ever.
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

  // A scan opens ten thousands of small files: what the system answers at once is asked without the detour through
  // the thread pool, which took a third of the scan's time.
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

  /** The bytes have memory of their own. */
  async bytesRead(offset: number, length: number, lengthMax = READ_LIMIT): Promise<Buffer> {
    const isInside = offset >= 0 && length >= 0 && offset + length <= this.size
    if (!isInside) throw new Error(`No ${length} bytes at ${offset} in a file of ${this.size}`)
    if (length > lengthMax) throw new Error(`${length} bytes are more than the ${lengthMax} that are read at most`)
    const bytes = Buffer.alloc(length)
    const { bytesRead } = await fileRead(this.descriptor, bytes, 0, length, offset)
    if (bytesRead < length) throw new Error(`The file ended after ${offset + bytesRead} bytes`)
    return bytes
  }

  /** As though zeros followed the end of the file, for headers of which a small file lacks the unused rest. */
  async bytesReadPadded(offset: number, length: number): Promise<Buffer> {
    const start = Math.min(offset, this.size)
    return Buffer.concat([await this.bytesRead(start, Math.min(length, this.size - start))], length)
  }
}
