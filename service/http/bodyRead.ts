/*
 * Reads a whole request body into memory and turns a multipart upload, a form or JSON into one
 * record of values plus files. A content type that is neither multipart nor form is read as JSON.
 */
import type { IncomingMessage } from 'node:http'
import { multipartRead, type UploadedFile } from './multipart'
import { Refusal } from './Refusal'

// States, saves and disc images travel as base64 inside JSON.
const BODY_LIMIT_BYTES = 200_000_000

export interface RequestBody {
  values: Record<string, unknown>
  files: UploadedFile[]
  /**
   * In bytes as received, before parsing.
   */
  size: number
}

async function bytesRead(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  // Past the limit, chunks are dropped but still read, so the client can finish sending and then
  // receive the 413.
  for await (const chunk of request) {
    size += chunk.length
    if (size <= BODY_LIMIT_BYTES) chunks.push(chunk)
  }
  if (size > BODY_LIMIT_BYTES) throw new Refusal(413, 'The request is too large')
  return Buffer.concat(chunks)
}

export async function bodyRead(request: IncomingMessage): Promise<RequestBody> {
  const bytes = await bytesRead(request)
  const type = request.headers['content-type'] ?? ''
  // Comes before parsing, since an empty text is not valid JSON.
  if (bytes.length === 0) return { values: {}, files: [], size: 0 }
  if (type.startsWith('multipart/form-data')) {
    const parts = multipartRead(bytes, type)
    if (!parts) throw new Refusal(400, 'The upload is damaged')
    return { values: parts.fields, files: parts.files, size: bytes.length }
  }
  // A repeated name keeps its last value: `a=1&a=2` gives `2`.
  if (type.startsWith('application/x-www-form-urlencoded'))
    return { values: Object.fromEntries(new URLSearchParams(bytes.toString('utf8'))), files: [], size: bytes.length }
  let values: unknown
  try {
    values = JSON.parse(bytes.toString('utf8'))
  } catch {
    throw new Refusal(400, 'The body is no JSON')
  }
  // `typeof` says object for null and lists too, so both are ruled out separately.
  if (typeof values !== 'object' || values === null || Array.isArray(values))
    throw new Refusal(400, 'The body must be a record')
  return { values: values as Record<string, unknown>, files: [], size: bytes.length }
}
