import { createWriteStream } from 'node:fs'
import { mkdir, symlink } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { Entry } from 'yauzl'
import { ZipArchive } from '../../../workers/readers/ZipArchive'
import { progressCounter } from '../progressCounter'
import { unpackInto } from './unpackInto'

const FILE_TYPE_MASK = 0o170000
const LINK = 0o120000
const RUN_RIGHTS = 0o111
const LINK_LENGTH_MAX = 4096

/** Unpacks a zip below the folder, or leaves everything as it was. */
export function zipExtract(path: string, folder: string, onProgress: (percent: number) => void): Promise<void> {
  return unpackInto(folder, (emptyFolder) => zipUnpack(path, emptyFolder, onProgress))
}

/**
 * Unpacks a zip into an empty folder. Links are only made when they are asked for: Windows does not let everybody make
 * them.
 */
export function zipUnpack(
  path: string,
  emptyFolder: string,
  onProgress: (percent: number) => void,
  { withLinks = false } = {},
): Promise<void> {
  return ZipArchive.use(path, async (archive) => {
    // A name that leads out of the folder fails here.
    const entries: Entry[] = []
    for await (const entry of archive.entries()) entries.push(entry)
    const links = withLinks ? entries.filter(isLink) : []
    const files = entries.filter((entry) => !isLink(entry) && !isFolder(entry))
    const size = files.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
    const onPiece = progressCounter(size, onProgress)
    for (const { fileName } of entries.filter(isFolder)) await mkdir(join(emptyFolder, fileName), { recursive: true })
    for (const entry of files) {
      const target = join(emptyFolder, entry.fileName)
      await mkdir(dirname(target), { recursive: true })
      // Programs keep their right to run.
      const mode = 0o666 | (rightsOf(entry) & RUN_RIGHTS)
      await archive.entryWrite(entry, createWriteStream(target, { mode }), onPiece)
    }
    // Last, so that no file is written through a link.
    for (const entry of links) {
      const target = join(emptyFolder, entry.fileName)
      await mkdir(dirname(target), { recursive: true })
      await symlink((await archive.entryRead(entry, LINK_LENGTH_MAX)).toString(), target)
    }
  })
}

const isFolder = ({ fileName }: Entry) => fileName.endsWith('/')

const rightsOf = ({ externalFileAttributes }: Entry) => externalFileAttributes >>> 16

const isLink = (entry: Entry) => (rightsOf(entry) & FILE_TYPE_MASK) === LINK
