import { createHash } from 'node:crypto'
import { createReadStream } from 'node:fs'
import { pipeline } from 'node:stream/promises'

/** The hash of a file's content, in hexadecimal. Files of any size are read piece by piece. */
export async function fileHash(path: string, algorithm: 'sha1' | 'sha512' = 'sha1'): Promise<string> {
  const hash = createHash(algorithm)
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex')
}
