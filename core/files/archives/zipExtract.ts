/*
 * Unpacks a zip archive by way of `unpackInto`, which hands `zipUnpack` the folder to fill. The
 * entries are collected first, because the progress needs their total size and `storableNamesOf`
 * takes the whole list of names. Then they are written one after another.
 */
import { createWriteStream } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { Entry } from 'yauzl'
import { ZipArchive } from '../../../workers/readers/ZipArchive'
import { storableNamesOf } from '../folders/storableName'
import { progressCounter } from '../progressCounter'
import { unpackInto } from './unpackInto'

const FILE_TYPE_MASK = 0o170000
const LINK = 0o120000

/** Unpacks a zip below the folder, or leaves everything as it was. */
export function zipExtract(path: string, folder: string, onProgress: (percent: number) => void): Promise<void> {
  return unpackInto(folder, (emptyFolder) => zipUnpack(path, emptyFolder, onProgress))
}

export function zipUnpack(path: string, emptyFolder: string, onProgress: (percent: number) => void): Promise<void> {
  return ZipArchive.use(path, async (archive) => {
    // `entries()` throws for an entry whose name leads out of the folder.
    const entries: Entry[] = []
    // Symbolic links are dropped before anything is derived from the list, so `names[at]` belongs
    // to `entries[at]`.
    for await (const entry of archive.entries()) if (!isLink(entry)) entries.push(entry)
    const size = entries.reduce((sum, { uncompressedSize }) => sum + uncompressedSize, 0)
    const onPiece = progressCounter(size, onProgress)
    const names = storableNamesOf(entries.map(({ fileName }) => fileName))
    for (const [at, entry] of entries.entries()) {
      const target = join(emptyFolder, names[at]!)
      const isFolder = entry.fileName.endsWith('/')
      // An archive may list `a/b.txt` without an entry for `a/`, so the parent of a file is
      // created, too.
      await mkdir(isFolder ? target : dirname(target), { recursive: true })
      if (!isFolder) await archive.entryWrite(entry, createWriteStream(target), onPiece)
    }
  })
}

/**
 * The upper 16 bits hold the Unix mode: 0o120777 masked gives 0o120000, a link, while 0o100644
 * gives 0o100000.
 */
const isLink = ({ externalFileAttributes }: Entry) => ((externalFileAttributes >>> 16) & FILE_TYPE_MASK) === LINK
