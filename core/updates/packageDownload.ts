import { createHash } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { fileHash } from '../files/fileHash'
import { pathRemove, pathRename } from '../files/heldPaths'
import { progressCounter } from '../files/progressCounter'
import { responseSave } from '../files/responseSave'
import { feedFetch, type ReleasePackage } from './releaseFeed'

/**
 * Returns the path of the verified package. A package that an earlier run has downloaded is used again; packages of
 * other versions are deleted. While it is downloaded and not yet verified, the file's name ends in `.part`.
 */
export async function packageDownload(
  wanted: ReleasePackage,
  folder: string,
  onProgress: (percent: number) => void,
): Promise<string> {
  const path = join(folder, wanted.name)
  if (existsSync(path) && (await fileHash(path, 'sha512')) === wanted.sha512) return path
  await pathRemove(folder, { recursive: true, force: true })

  const partialPath = `${path}.part`
  const hash = createHash('sha512')
  const onPiece = progressCounter(wanted.size, onProgress)
  await responseSave(await feedFetch(wanted.url), partialPath, (piece) => {
    hash.update(piece)
    onPiece(piece.length)
  })
  if (hash.digest('hex') !== wanted.sha512) {
    await pathRemove(partialPath)
    throw new Error(`sha512 checksum mismatch in ${wanted.name}`)
  }
  await pathRename(partialPath, path)
  return path
}
