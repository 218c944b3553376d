import { type FileHandle, open } from 'node:fs/promises'

// No table or header that the readers need is larger; a length above it comes from a broken file.
const READ_LIMIT = 16 * 1024 * 1024

/**
 * A game file opened for reading pieces of it. Where a piece lies and how long it is often comes from the file itself,
 * so a piece that the file cannot hold is refused before any memory is taken for it.
 */
export class BinaryFile {
  private constructor(
    private readonly handle: FileHandle,
    readonly path: string,
    readonly size: number,
  ) {}

  static async use<Result>(path: string, read: (file: BinaryFile) => Promise<Result>): Promise<Result> {
    const handle = await open(path, 'r')
    try {
      return await read(new BinaryFile(handle, path, (await handle.stat()).size))
    } finally {
      await handle.close()
    }
  }

  async bytesRead(offset: number, length: number): Promise<Buffer> {
    const isInside = offset >= 0 && length >= 0 && length <= READ_LIMIT && offset + length <= this.size
    if (!isInside) throw new Error(`No ${length} bytes at ${offset} in a file of ${this.size}`)
    const bytes = Buffer.alloc(length)
    const { bytesRead } = await this.handle.read(bytes, 0, length, offset)
    if (bytesRead < length) throw new Error(`The file ended after ${offset + bytesRead} bytes`)
    return bytes
  }
}
