import { createWriteStream } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { DOWNLOAD_LOST } from '../../common/downloadLost'

/** The write stream's buffer. Every write goes through another thread, so a small one would slow a fast download. */
const BYTES_HELD = 1024 * 1024

/** The request took too long, or too many came at once. */
const BUSY_STATUSES = [408, 429]

/** Whether a status says nothing about the file itself, which may come later. */
export const isStatusForNow = (status: number): boolean => status >= 500 || BUSY_STATUSES.includes(status)

export class DownloadRefusedError extends Error {
  constructor(
    readonly status: number,
    message = refusalText(status),
  ) {
    super(message)
  }
}

const refusalText = (status: number) =>
  `${isStatusForNow(status) ? DOWNLOAD_LOST.SERVER_BROKEN : 'The server does not give out the file.'} (Status ${status})`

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
