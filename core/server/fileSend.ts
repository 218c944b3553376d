/*
 * Opens files on disk and sends them as HTTP responses, with byte ranges, HEAD requests and
 * revalidation by ETag. fileOpen hands out an open handle with the size and time read from that
 * same handle, and fileSend builds every header from these values. Ownership passes with the
 * object: fileSend closes the handle however the response ends, so an OpenFile can be sent once.
 */
import { type FileHandle, open } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { contentTypeOf } from '../../common/http/contentTypeOf'
import { rangeRead } from '../../common/http/rangeRead'

export interface OpenFile {
  file: FileHandle
  path: string
  size: number
  modifiedMs: number
}

// The browser caches a script's compiled code together with the script. Caching games would only fill the disk.
const KEPT_EXTENSIONS = ['.js', '.wasm']
const PIECE_BYTES = 1024 * 1024

/** Null for a folder, and for a file that cannot be read. */
export async function fileOpen(path: string): Promise<OpenFile | null> {
  const file = await open(path).catch(() => null)
  if (!file) return null
  // The spread copies only the own fields of the stat object. isFile is a method of its prototype
  // and would be lost, so it is called here.
  const { size, mtimeMs, isFile } = await file.stat().then((stat) => ({ ...stat, isFile: stat.isFile() }))
  if (isFile) return { file, path, size, modifiedMs: mtimeMs }
  await file.close()
  return null
}

/** Sends the file or the requested range of it, and closes it. */
export async function fileSend(request: IncomingMessage, response: ServerResponse, { file, ...found }: OpenFile) {
  const { path, size, modifiedMs } = found
  try {
    const tag = `"${size}-${modifiedMs}"`
    const isKept = KEPT_EXTENSIONS.includes(extname(path).toLowerCase())
    response.setHeader('Content-Type', contentTypeOf(path))
    response.setHeader('Accept-Ranges', 'bytes')
    response.setHeader('Cache-Control', isKept ? 'no-cache' : 'no-store')
    if (isKept) response.setHeader('ETag', tag)
    if (isKept && request.headers['if-none-match'] === tag) {
      response.writeHead(304).end()
      return
    }
    const part = rangeRead(request.headers.range, size)
    if (part === 'unsatisfiable') {
      response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
      return
    }
    // Both ends are inclusive: without a range, 1000 bytes give 0 to 999 and a length of 1000. An
    // empty file gives end -1 and length 0, and must not reach createReadStream, which rejects a
    // negative end.
    const { start, end } = part ?? { start: 0, end: size - 1 }
    response.writeHead(part ? 206 : 200, {
      'Content-Length': end - start + 1,
      ...(part && { 'Content-Range': `bytes ${start}-${end}/${size}` }),
    })
    if (request.method === 'HEAD' || size === 0) response.end()
    else await pipeline(file.createReadStream({ start, end, highWaterMark: PIECE_BYTES, autoClose: false }), response)
  } finally {
    await file.close()
  }
}
