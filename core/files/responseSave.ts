import { createWriteStream } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'

/** The write stream's buffer. Every write goes through another thread, so a small one would slow a fast download. */
const BYTES_HELD = 1024 * 1024

export class DownloadRefusedError extends Error {
  constructor(
    readonly status: number,
    message = `The download answered with status ${status}`,
  ) {
    super(message)
  }
}

/** Writes the body of an answer into a file and calls `onPiece` for each part of it. Fails for an error status. */
export async function responseSave(response: Response, path: string, onPiece: (piece: Buffer) => void): Promise<void> {
  if (!response.ok || !response.body) throw new DownloadRefusedError(response.status)
  await mkdir(dirname(path), { recursive: true })
  await pipeline(
    Readable.fromWeb(response.body as ReadableStream),
    async function* (pieces: AsyncIterable<Buffer>) {
      for await (const piece of pieces) {
        onPiece(piece)
        yield piece
      }
    },
    createWriteStream(path, { highWaterMark: BYTES_HELD }),
  )
}
