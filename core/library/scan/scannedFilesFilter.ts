// Filters the files that a scan found: those with a valid extension of their system stay, and so do games that are
// recognised without one, such as Steam games.
import { basename, sep } from 'node:path'
import type { SystemCodeType } from '../../../common/enumerations'
import { isSteamAddress, STEAM_FOLDER_ID } from '../../../common/library/steamGames'
import type { ScannedUserFile } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'

type FoundFile = Pick<ScannedUserFile, 'folderId' | 'path'>

const SAMPLE_LENGTH = 5

export function scannedUserFilesKeepValidExtensions<File extends FoundFile>(
  files: File[],
  validExtensions: readonly string[] | undefined,
  systemCode: SystemCodeType,
): File[] {
  if (!validExtensions?.length) return files
  const allowed = new Set(validExtensions.map((extension) => extension.toLowerCase()))
  const kept: File[] = []
  const dropped: File[] = []
  for (const file of files)
    (isGameWithoutExtension(file, systemCode) || allowed.has(extensionOf(file)) ? kept : dropped).push(file)
  if (dropped.length) {
    const sample = dropped.slice(0, SAMPLE_LENGTH).map(({ path }) => path)
    loggerGet().warn(
      `[WorkerScan] Extension filter removed ${dropped.length}/${files.length} files for ${systemCode}. ` +
        `${countsOf(dropped).join(', ')}, allowedExt=[${validExtensions.join(', ')}], ` +
        `sampleDropped=${sample.join(' | ') || 'none'}`,
    )
  }
  return kept
}

function isGameWithoutExtension(file: FoundFile, systemCode: SystemCodeType): boolean {
  if (systemCode === 'PC') return isOfSteam(file) || hasSteamAddress(file)
  if (systemCode === 'PS3' || systemCode === 'PSVITA') return basename(file.path).toLowerCase() === 'eboot.bin'
  // An installed Wii U title is a folder, whose name may hold dots. Only archives are files.
  return systemCode === 'WIIU' && extensionOf(file) !== 'wua'
}

/** For the log: how many files have no extension, a Steam address, or the Steam folder. */
export function countsOf(files: readonly FoundFile[]): string[] {
  const count = (isCounted: (file: FoundFile) => boolean) => files.filter(isCounted).length
  return [
    `noExt=${count((file) => !extensionOf(file))}`,
    `steamScheme=${count(hasSteamAddress)}`,
    `steamTagged=${count(isOfSteam)}`,
  ]
}

const isOfSteam = ({ folderId }: FoundFile) => folderId === STEAM_FOLDER_ID
const hasSteamAddress = ({ path }: FoundFile) => isSteamAddress(path)

function extensionOf({ path }: FoundFile): string {
  const dot = path.lastIndexOf('.')
  return dot > path.lastIndexOf(sep) ? path.slice(dot + 1).toLowerCase() : ''
}
