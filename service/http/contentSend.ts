import { createReadStream, statSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { rangeRead } from '../../common/http/rangeRead'

export interface Content {
  mime: string
  /** Either the bytes themselves or a file on disk. */
  bytes?: Buffer
  file?: string
  headers?: Record<string, string>
  /** Anything but 200 is sent whole. */
  status?: number
}

/** For what never changes under its address. */
export const CACHE = { 'Cache-Control': 'public, max-age=604800' }

/** Sends a whole file or the range that was asked for; players need ranges for seeking. */
export function contentSend(request: IncomingMessage, response: ServerResponse, content: Content) {
  const size = content.bytes ? content.bytes.length : statSync(content.file!).size
  const headers: Record<string, string | number> = {
    'Content-Type': content.mime,
    'Accept-Ranges': 'bytes',
    ...content.headers,
  }
  if (content.status && content.status !== 200) {
    response.writeHead(content.status, { ...headers, 'Content-Length': size }).end(content.bytes)
    return
  }
  const part = rangeRead(request.headers.range, size)
  if (part === 'unsatisfiable') {
    response.writeHead(416, { 'Content-Range': `bytes */${size}`, 'Content-Length': 0 }).end()
    return
  }
  const { start, end } = part ?? { start: 0, end: size - 1 }
  if (part) headers['Content-Range'] = `bytes ${start}-${end}/${size}`
  headers['Content-Length'] = end - start + 1
  response.writeHead(part ? 206 : 200, headers)
  if (request.method === 'HEAD' || size === 0) response.end()
  else if (content.bytes) response.end(content.bytes.subarray(start, end + 1))
  else
    createReadStream(content.file!, { start, end })
      .on('error', () => response.destroy())
      .pipe(response)
}
