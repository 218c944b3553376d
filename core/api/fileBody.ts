// Files travel to the service as base64 in a JSON record. They are read, encoded and sent piece by piece: in one go, a
// large save would hold up the whole core.
import { randomUUID } from 'node:crypto'
import { createReadStream, statSync } from 'node:fs'

const PIECE_LENGTH = 192 * 1024
const STANDSTILL_LIMIT_MS = 30_000

/** Takes the place of a file's bytes in a record that is sent. Throws when there is no such file. */
export class FileBytes {
  readonly size: number
  private readonly mark = randomUUID()

  constructor(readonly path: string) {
    this.size = statSync(path).size
  }

  toJSON() {
    return this.mark
  }
}

/**
 * The record as a body for `fetch`, or null when it holds no file. A transfer that stands still for `standstillMs`, or
 * is not answered for so long, is broken off.
 */
export function fileBodyCreate(record: object | undefined, standstillMs = STANDSTILL_LIMIT_MS) {
  const files = Object.values(record ?? {}).filter((value) => value instanceof FileBytes)
  if (!files.length) return null
  const parts: (string | FileBytes)[] = [JSON.stringify(record)]
  for (const file of files) {
    const [before, after] = (parts.pop() as string).split(file.toJSON()) as [string, string]
    parts.push(before, file, after)
  }
  const standstill = new AbortController()
  const timer = setTimeout(() => {
    standstill.abort(new Error(`The upload stood still for ${standstillMs / 1000} seconds`))
  }, standstillMs).unref()
  async function* pieces() {
    for (const part of parts)
      for await (const piece of typeof part === 'string' ? [Buffer.from(part)] : base64Read(part)) {
        timer.refresh()
        yield piece
      }
  }
  const lengths = parts.map((part) =>
    typeof part === 'string' ? Buffer.byteLength(part) : Math.ceil(part.size / 3) * 4,
  )
  return {
    body: pieces(),
    duplex: 'half' as const,
    signal: standstill.signal,
    // `fetch` fails when the file's size changes during the upload.
    length: lengths.reduce((sum, length) => sum + length, 0),
  }
}

async function* base64Read({ path, size }: FileBytes) {
  if (!size) return
  // Three bytes make four characters, so what is left of a piece waits for the next one.
  let rest: Buffer = Buffer.alloc(0)
  for await (const piece of createReadStream(path, { end: size - 1, highWaterMark: PIECE_LENGTH })) {
    const bytes = rest.length ? Buffer.concat([rest, piece]) : (piece as Buffer)
    const whole = bytes.length - (bytes.length % 3)
    rest = bytes.subarray(whole)
    // `fetch` hangs on an empty chunk.
    if (whole) yield Buffer.from(bytes.toString('base64', 0, whole), 'latin1')
  }
  if (rest.length) yield Buffer.from(rest.toString('base64'), 'latin1')
}
