import { createReadStream, statSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'

const MIMES: Record<string, string> = {
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  gif: 'image/gif',
  mp4: 'video/mp4',
  webm: 'video/webm',
  m3u8: 'application/vnd.apple.mpegurl',
  ts: 'video/mp2t',
  mp3: 'audio/mpeg',
  ogg: 'audio/ogg',
  wav: 'audio/wav',
  json: 'application/json',
  yml: 'text/yaml',
  cfg: 'text/plain; charset=utf-8',
  ini: 'text/plain; charset=utf-8',
  txt: 'text/plain; charset=utf-8',
  zip: 'application/zip',
  gz: 'application/gzip',
}

export const mimeOf = (fileName: string): string =>
  MIMES[/\.(\w+)$/.exec(fileName)?.[1]?.toLowerCase() ?? ''] ?? 'application/octet-stream'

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
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '')
  let start = 0
  let end = size - 1
  let status = 200
  if (range && (range[1] || range[2])) {
    if (range[1]) {
      start = Number(range[1])
      if (range[2]) end = Math.min(end, Number(range[2]))
    } else start = Math.max(0, size - Number(range[2]))
    if (start > end) {
      response.writeHead(416, { 'Content-Range': `bytes */${size}`, 'Content-Length': 0 }).end()
      return
    }
    status = 206
    headers['Content-Range'] = `bytes ${start}-${end}/${size}`
  }
  headers['Content-Length'] = end - start + 1
  response.writeHead(status, headers)
  if (request.method === 'HEAD' || size === 0) response.end()
  else if (content.bytes) response.end(content.bytes.subarray(start, end + 1))
  else
    createReadStream(content.file!, { start, end })
      .on('error', () => response.destroy())
      .pipe(response)
}
