import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { BiosSystemFile, BiosWantedFile } from '../../../workers/protocol/WorkerJobs'
import { unpackInto } from '../../files/archives/unpackInto'
import { zipUnpack } from '../../files/archives/zipExtract'
import { fileDownloadTo } from '../../files/fileDownload'
import { pathExists } from '../../files/folders/folderChecks'
import { pathInside } from '../../files/folders/pathInside'
import { pathRemove } from '../../files/heldPaths'

/** Holds a file for each archive that was unpacked into the BIOS folder: the archives themselves do not stay. */
const MARKERS_FOLDER = '.bios-extracted'

interface SystemFilePlacing {
  biosPath: string
  wantedFiles: readonly Pick<BiosWantedFile, 'fileName' | 'alternateNames' | 'noExtract'>[]
  /** Whether an archive that was unpacked before is fetched and unpacked once more. */
  isUnpackedAgain?(): Promise<boolean>
  onProgress?(stage: 'download' | 'extract', percent: number): void
}

/**
 * Puts one of the service's BIOS files into the folder, where files that are there already stay as they are. Returns how
 * many files it has fetched and how many archives it has unpacked.
 */
export async function systemFilePlace(
  file: BiosSystemFile,
  { biosPath, wantedFiles, isUnpackedAgain = async () => false, onProgress = () => {} }: SystemFilePlacing,
): Promise<{ downloaded: number; extracted: number }> {
  const path = pathInside(biosPath, file.file)
  const marker = pathInside(join(biosPath, MARKERS_FOLDER), `${file.id}.done`)
  if (!path || !marker) throw new Error(`"${file.file}" leads out of the BIOS folder`)
  const download = async () => {
    if (await pathExists(path)) return 0
    await fileDownloadTo(file.url, path, {
      onProgress: (percent) => onProgress('download', percent),
      isEmptyRefused: true,
    })
    return 1
  }
  if (file.fileExtension.toLowerCase() !== 'zip' || isKeptZip(file, wantedFiles))
    return { downloaded: await download(), extracted: 0 }

  try {
    if ((await pathExists(marker)) && !(await isUnpackedAgain())) return { downloaded: 0, extracted: 0 }
    await pathRemove(marker, { force: true })
    const downloaded = await download()
    const unpack = (folder: string) => zipUnpack(path, folder, (percent) => onProgress('extract', percent))
    await unpackInto(biosPath, unpack, { keepsExisting: true })
    await mkdir(join(biosPath, MARKERS_FOLDER), { recursive: true })
    await writeFile(marker, JSON.stringify({ id: file.id, file: file.file, extractedAt: new Date().toISOString() }))
    return { downloaded, extracted: 1 }
  } finally {
    await pathRemove(path, { force: true })
  }
}

/** Arcade and Neo Geo BIOS files stay zipped: their emulators read the archive itself. */
function isKeptZip({ file }: BiosSystemFile, wantedFiles: SystemFilePlacing['wantedFiles']): boolean {
  const nameOf = (name: string) => name.trim().toLowerCase()
  return wantedFiles.some(
    ({ fileName, alternateNames = [], noExtract }) =>
      noExtract && [fileName, ...alternateNames].some((name) => nameOf(name) === nameOf(file)),
  )
}
