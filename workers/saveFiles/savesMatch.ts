// Matches save files in the emulators' folders to the games of the library.

import { readdir, stat } from 'node:fs/promises'
import { basename, extname, join } from 'node:path'
import { fileNameOf } from '../../common/fileNameOf'
import { isTrashed } from '../../common/library/isTrashed'
import { plainOf } from '../../common/saves/sameGame'
import { type FolderRule, folderFormatRead } from '../../core/launch/saves/folderFormatRead'
import type { SaveFormat } from '../../core/launch/saves/SavePlace'
import { folderFilesFind, hasFolders } from '../../core/launch/saves/saveFiles'
import { isBlank } from '../../core/launch/saves/saveSet'
import { logger } from '../protocol/logger'
import type { SaveFileMatch, SaveScanFile, SaveScanTarget } from '../protocol/WorkerJobs'

const romNameOf = ({ path }: SaveScanFile) => {
  const fileName = fileNameOf(path)
  return basename(fileName, extname(fileName))
}

/** The game names that a save file can stand for. The name of a memory card can end with the number of its slot. */
const gameNamesOf = (fileName: string, isNumbered: boolean) => {
  const name = plainOf(basename(fileName, extname(fileName)))
  return new Set([name, isNumbered ? name.replace(/_\d+$/, '') : name])
}

async function entriesOf(folder: string) {
  try {
    return await readdir(folder, { withFileTypes: true })
  } catch (error) {
    logger.warn(`[userFileSavesScan] ${folder} cannot be read: ${(error as Error).message}`)
    return []
  }
}

/** Some emulators sort their saves into a folder for each core, so the folders below are looked through, too. */
type SaveMatch = Omit<SaveFileMatch, 'rivalIds'>

async function filesMatch(target: SaveScanTarget, userFiles: SaveScanFile[]): Promise<SaveMatch[]> {
  const { pathSaves, extensions, isNumbered = false } = target
  const below = (await entriesOf(pathSaves)).filter((entry) => entry.isDirectory())
  const folders = [pathSaves, ...below.map(({ name }) => join(pathSaves, name))].filter(
    (folder) => !isTrashed(folder, pathSaves),
  )
  const matches: SaveMatch[] = []
  for (const folder of folders) {
    const namesByGame = new Map<string, string[]>()
    for (const entry of await entriesOf(folder)) {
      if (!entry.isFile() || (extensions.length && !extensions.includes(extname(entry.name).toLowerCase()))) continue
      for (const game of gameNamesOf(entry.name, isNumbered))
        namesByGame.set(game, [...(namesByGame.get(game) ?? []), entry.name])
    }
    for (const file of userFiles) {
      const gameName = romNameOf(file)
      const names = namesByGame.get(plainOf(gameName))
      const format = { type: 'FILES', gameName, extensions, isNumbered } as const
      if (names) matches.push({ userFileId: file.id, folder, names: names.sort(), format })
    }
  }
  return matches
}

/** The name of a save folder is the game's catalogue id or the name of its file, or begins with the id in that file. */
async function foldersMatch({ pathSaves, folderRule }: SaveScanTarget, userFiles: SaveScanFile[]) {
  const folders = new Set((await entriesOf(pathSaves)).filter((entry) => entry.isDirectory()).map(({ name }) => name))
  const matches: SaveMatch[] = []
  for (const file of folders.size ? userFiles : []) {
    const name = [file.catalogId, romNameOf(file)].find((candidate) => candidate && folders.has(candidate))
    const format = (folderRule && (await formatRead(folderRule, file))) ?? {
      type: 'FOLDERS',
      names: name ? [name] : [],
    }
    const names = hasFolders(format) ? await folderFilesFind(pathSaves, format) : []
    if (names.length) matches.push({ userFileId: file.id, folder: pathSaves, names, format })
  }
  return matches
}

/** Null for a game file that tells no id. */
async function formatRead(rule: FolderRule, file: SaveScanFile): Promise<SaveFormat | null> {
  try {
    return await folderFormatRead(rule, file)
  } catch (error) {
    logger.warn(`[userFileSavesScan] no game id in ${file.path}: ${(error as Error).message}`)
    return null
  }
}

export async function savesMatch(targets: SaveScanTarget[], userFiles: SaveScanFile[]): Promise<SaveFileMatch[]> {
  const matches: SaveMatch[] = []
  for (const target of targets) {
    const candidates = userFiles.filter(({ systemCode }) => target.systemCodes.includes(systemCode))
    const found = await (target.scope === 'PER_ROM_FOLDER' ? foldersMatch : filesMatch)(target, candidates)
    logger.info(`[userFileSavesScan] path=${target.pathSaves} candidates=${candidates.length} matches=${found.length}`)
    matches.push(...found)
  }
  return newestOfEachFile(rivalsFind(matches))
}

/** The saves of two games have one name in a folder that all systems share, and wherever their files have one name. */
function rivalsFind(matches: SaveMatch[]): SaveFileMatch[] {
  const pathsOf = ({ folder, names }: SaveMatch) => names.map((name) => join(folder, name))
  const userFileIds = new Map<string, Set<string>>()
  for (const match of matches)
    for (const path of pathsOf(match)) userFileIds.set(path, (userFileIds.get(path) ?? new Set()).add(match.userFileId))
  return matches.map((match) => {
    const ids = new Set(pathsOf(match).flatMap((path) => [...userFileIds.get(path)!]))
    ids.delete(match.userFileId)
    return { ...match, rivalIds: [...ids] }
  })
}

/** A game that was played in several emulators has a save in each. The newest one counts, but not where it was only opened. */
async function newestOfEachFile(matches: SaveFileMatch[]): Promise<SaveFileMatch[]> {
  const newest = new Map<string, { match: SaveFileMatch; savedAt: number }>()
  for (const match of matches) {
    const files = match.names.map((name) => stat(join(match.folder, name)))
    // A file can be deleted while the others are read.
    const times = (await Promise.allSettled(files)).map((file) =>
      file.status === 'fulfilled' ? file.value.mtimeMs : 0,
    )
    const savedAt = (await isBlank(match).catch(() => false)) ? 0 : Math.max(...times)
    if (savedAt > (newest.get(match.userFileId)?.savedAt ?? -1)) newest.set(match.userFileId, { match, savedAt })
  }
  return [...newest.values()].map(({ match }) => match)
}
