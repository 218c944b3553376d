import { createHash } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync } from 'node:fs'
import { mkdir, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { ReadableStream } from 'node:stream/web'
import { feedFetch, type ReleasePackage } from './releaseFeed'

/**
 * Answers the path of the verified package. One that an earlier run has fetched is taken as it is; older packages
 * make room. A file has its own name only once its checksum was right.
 */
export async function packageDownload(
  wanted: ReleasePackage,
  folder: string,
  onProgress: (percent: number) => void,
): Promise<string> {
  const path = join(folder, wanted.name)
  if (existsSync(path) && (await checksumOf(path)) === wanted.sha512) return path
  await rm(folder, { recursive: true, force: true })
  await mkdir(folder, { recursive: true })

  const response = await feedFetch(wanted.url)
  if (!response.ok || !response.body) throw new Error(`The package's download answered with status ${response.status}`)
  const partialPath = `${path}.part`
  const hash = createHash('sha512')
  let received = 0
  await pipeline(
    Readable.fromWeb(response.body as ReadableStream),
    async function* (chunks: AsyncIterable<Buffer>) {
      for await (const chunk of chunks) {
        hash.update(chunk)
        received += chunk.length
        if (wanted.size) onProgress((100 * received) / wanted.size)
        yield chunk
      }
    },
    createWriteStream(partialPath),
  )
  if (hash.digest('hex') !== wanted.sha512) {
    await rm(partialPath)
    throw new Error(`sha512 checksum mismatch in ${wanted.name}`)
  }
  await rename(partialPath, path)
  return path
}

async function checksumOf(path: string): Promise<string> {
  const hash = createHash('sha512')
  await pipeline(createReadStream(path), hash)
  return hash.digest('hex')
}
