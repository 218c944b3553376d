// Reads the file for a path of the program's own origin.
import { open, stat } from 'node:fs/promises'
import { extname, join, sep } from 'node:path'
import { contentTypeOf } from '../../common/http/contentTypeOf'
import { rangeRead } from '../../common/http/rangeRead'

export interface PageAnswer {
  status: number
  headers: Record<string, string>
  body: Buffer
}

// The page reaches the whole core through its bridge, so no script from elsewhere may run in it, not even from a local port.
// The cores of the in-app emulator are imported from `blob:` addresses and compile WebAssembly.
const SCRIPT_POLICY = "script-src 'self' blob: 'wasm-unsafe-eval'; object-src 'none'; base-uri 'none'"

const PAGE_HEADERS = {
  'content-security-policy': SCRIPT_POLICY,
  // With these two, the page is cross-origin isolated and has `SharedArrayBuffer`.
  'cross-origin-opener-policy': 'same-origin',
  'cross-origin-embedder-policy': 'credentialless',
  'cross-origin-resource-policy': 'same-origin',
}

const textAnswer = (status: number, text: string): PageAnswer => ({
  status,
  headers: { 'content-type': 'text/plain; charset=utf-8', ...PAGE_HEADERS },
  body: Buffer.from(text),
})

/** Paths of screens answer the UI's `index.html`, so that a screen can be reloaded. */
export async function fileAnswer(folder: string, pathname: string, range?: string): Promise<PageAnswer> {
  const path = await filePathFind(folder, pathname)
  if (!path) return textAnswer(404, 'Not found')
  const file = await open(path)
  try {
    const { size } = await file.stat()
    const part = rangeRead(range, size)
    if (part === 'unsatisfiable')
      return { ...textAnswer(416, ''), headers: { 'content-range': `bytes */${size}`, ...PAGE_HEADERS } }
    const { start, end } = part ?? { start: 0, end: size - 1 }
    const body = Buffer.alloc(end - start + 1)
    await file.read(body, 0, body.length, start)
    return {
      status: part ? 206 : 200,
      headers: {
        'content-type': contentTypeOf(path),
        'accept-ranges': 'bytes',
        'cache-control': 'no-cache',
        ...(part ? { 'content-range': `bytes ${start}-${end}/${size}` } : {}),
        ...PAGE_HEADERS,
      },
      body,
    }
  } finally {
    await file.close()
  }
}

async function filePathFind(folder: string, pathname: string): Promise<string | null> {
  let path: string
  try {
    path = join(folder, decodeURIComponent(pathname))
  } catch {
    return null // not a well-formed address
  }
  const isInside = path === folder || path.startsWith(folder + sep)
  if (!isInside || path.includes('\0')) return null
  if ((await stat(path).catch(() => null))?.isFile()) return path
  const index = join(path, 'index.html')
  if ((await stat(index).catch(() => null))?.isFile()) return index
  // A path with an extension is a missing file; any other is a screen.
  return extname(path) ? null : join(folder, 'index.html')
}
