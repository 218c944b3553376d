// Packs and unpacks zip and 7z archives for the downloads, the save files and the emulators.
import { EventEmitter } from 'node:events'
import { resolve } from 'node:path'
import { promisify } from 'node:util'
import { path7za } from '7zip-bin'
import { ZipArchive } from '../../../workers/readers/ZipArchive'
import type { SevenZipEntry } from './parseListOutput7z'
import { run7z, type SevenZipCallback } from './run7z'
import { unpackInto } from './unpackInto'
import { zipExtract } from './zipExtract'

export interface ArchiveListing {
  type: 'zip' | '7z'
  entries: SevenZipEntry[]
}

export class ArchiveApi extends EventEmitter<{ extractionProgress: [id: string, percent: number] }> {
  /** Leaves what is neither a zip nor a 7z archive alone. The id tells whose progress is reported. */
  async archiveExtract(id: string, path: string, folder: string): Promise<void> {
    if (path.endsWith('.zip')) await this.archiveZipExtract(id, path, folder)
    else if (path.endsWith('.7z')) await this.archive7zExtract(path, folder)
  }

  archiveZipExtract(id: string, path: string, folder: string): Promise<void> {
    return zipExtract(path, folder, (percent) => this.emit('extractionProgress', id, percent))
  }

  archive7zExtract(path: string, folder: string): Promise<void> {
    return unpackInto(folder, async (emptyFolder) => {
      await answerOf((callback) => this.unpack7z(path, emptyFolder, callback))
    })
  }

  async archiveEntriesGet(path: string): Promise<ArchiveListing | undefined> {
    if (path.endsWith('.7z'))
      return { type: '7z', entries: (await answerOf((callback) => this.list7z(path, callback))) ?? [] }
    if (!path.endsWith('.zip')) return
    return ZipArchive.use(path, async (archive) => {
      const entries: SevenZipEntry[] = []
      for await (const { fileName } of archive.entries()) entries.push({ name: fileName, attr: '' })
      return { type: 'zip', entries }
    })
  }

  archiveRootFolderGet({ type, entries }: ArchiveListing): SevenZipEntry | undefined {
    return entries.find(({ name, attr }) => (type === 'zip' ? name?.endsWith('/') : attr?.startsWith('D')))
  }

  /** Without a folder, it unpacks where the program runs. */
  unpack7z(path: string, ...rest: [folder: string, callback: SevenZipCallback] | [callback: SevenZipCallback]) {
    const [folder, callback] = rest.length === 2 ? rest : [null, ...rest]
    run7z(path7za, ['x', resolve(path), '-y', ...(folder === null ? [] : [`-o${folder}`])], callback)
  }

  /** The ending of the archive's name decides whether it becomes a zip or a 7z archive. */
  pack7z(source: string, path: string, callback: SevenZipCallback) {
    // `-spd` takes "*" and "?" in names literally. `-l` stores the files behind links, as 7-Zip does on Windows anyway.
    const switches = process.platform === 'win32' ? ['-spd'] : ['-spd', '-l']
    run7z(path7za, ['a', resolve(path), resolve(source), ...switches], callback)
  }

  list7z(path: string, callback: SevenZipCallback) {
    run7z(path7za, ['l', '-slt', '-ba', resolve(path)], callback)
  }
}

const answerOf = (run: (callback: SevenZipCallback) => void) => promisify<SevenZipEntry[] | undefined>(run)()
