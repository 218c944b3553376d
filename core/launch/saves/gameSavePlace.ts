import { basename, dirname, join } from 'node:path'
import type { UserFile } from '../../../common/records'
import { storableNameOf } from '../../files/folders/storableName'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import { folderFormatRead } from './folderFormatRead'
import type { GameSlot, SaveFormat, SavePlace } from './SavePlace'
import { romNameOf } from './saveSet'

/** Where an emulator keeps the save of a game. Null when its saves are not exchanged by game. */
export async function gameSavePlaceOf(launcher: EmulatorBase, userFile: UserFile): Promise<SavePlace | null> {
  const folder = launcher.saveFileFolderResolve(userFile)
  if (!folder) return null
  if (launcher.saveFileScope === 'PER_ROM_FILE')
    return gameSavePlace(userFile, folder, launcher.saveFilesFormatGet(romNameOf(userFile)))
  if (launcher.saveFileScope !== 'PER_ROM_FOLDER') return null
  const rule = launcher.saveFolderRule
  const format = await (rule && folderFormatRead(rule, userFile))?.catch((error: Error) => {
    loggerGet().warn(`[SaveSync] no game id in ${userFile.path}: ${error.message}`)
  })
  if (format) return gameSavePlace(userFile, folder, format)
  // The emulator may create the game's folder only at the first start, so its name can be unknown.
  const gameFolder = await launcher.saveFileFolderForUserFileResolve(userFile)
  const names = gameFolder ? [basename(gameFolder)] : []
  return gameSavePlace(userFile, gameFolder ? dirname(gameFolder) : folder, { type: 'FOLDERS', names })
}

export function gameSavePlace(userFile: UserFile, folder: string, format: SaveFormat): SavePlace {
  const gameName = romNameOf(userFile)
  return {
    folder,
    key: idKeyOf(format) ?? gameName,
    title: userFile.game?.title || userFile.title || gameName,
    format,
    cloud: gameSlotOf(userFile),
    keptFolder: keptFolderOf(userFile),
  }
}

/** Folders that are named after the id of a game belong to it, whatever its file is called. */
function idKeyOf(format: SaveFormat): string | undefined {
  if (format.type === 'GCI') return format.gameCode
  return format.type === 'FOLDERS' ? format.names[0] : undefined
}

export const gameSlotOf = ({ id, gameId, systemCode, path, fileHash, catalogId }: UserFile): GameSlot => ({
  type: 'GAME',
  userFile: { id, gameId, systemCode, path, fileHash, catalogId },
})

/** The service's record could name any folder. */
export const keptFolderOf = (userFile: Pick<UserFile, 'systemCode' | 'path'>) =>
  join(...[userFile.systemCode, romNameOf(userFile)].map((name) => storableNameOf(name.replace(/[\\/:]|^\.+$/g, '_'))))
