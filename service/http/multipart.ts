/*
 * Scans a multipart body as raw bytes, so binary file content is not decoded, and sorts each part
 * into text fields or files. Each round of the loop starts just past one delimiter and ends at the
 * next, until the closing delimiter yields the result; a body that breaks off earlier yields
 * undefined and no partial result.
 */
import { fileNameOf } from '../../common/fileNameOf'

export interface UploadedFile {
  name: string
  fileName: string
  mime: string
  bytes: Buffer
}

/** Splits a multipart/form-data body into its fields and files. */
export function multipartRead(body: Buffer, contentType: string) {
  const fields: Record<string, string> = {}
  const files: UploadedFile[] = []
  const boundary = /boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType)
  if (!boundary) return undefined
  const delimiter = Buffer.from(`\r\n--${boundary[1] ?? boundary[2]}`)
  // The first delimiter has no line break before it.
  const bytes = Buffer.concat([Buffer.from('\r\n'), body])
  let start = bytes.indexOf(delimiter)
  while (start >= 0) {
    start += delimiter.length
    if (bytes.toString('latin1', start, start + 2) === '--') return { fields, files }
    const headersEnd = bytes.indexOf('\r\n\r\n', start)
    const end = bytes.indexOf(delimiter, start)
    // With no next delimiter `end` is -1, which is below `headersEnd` as well, so a cut-off part
    // ends here.
    if (headersEnd < 0 || end < headersEnd) return undefined
    const headers = bytes.toString('utf8', start, headersEnd)
    // The sign before `name` keeps this from matching inside `filename=`.
    const name = /[\s;]name="([^"]*)"/i.exec(headers)?.[1]
    const fileName = /filename="([^"]*)"/i.exec(headers)?.[1]
    const content = bytes.subarray(headersEnd + 4, end)
    if (name === undefined) return undefined
    if (fileName === undefined) fields[name] = content.toString('utf8')
    else {
      const mime = /content-type:\s*([^\r\n]+)/i.exec(headers)?.[1]?.trim() ?? 'application/octet-stream'
      files.push({ name, fileName: fileNameOf(fileName), mime, bytes: Buffer.from(content) })
    }
    start = end
  }
  return undefined
}
