import type { UserFile } from '../../../common/records'
import { discGameIdRead } from '../../../workers/readers/discGameId'
import type { SaveFormat } from './SavePlace'

/**
 * How an emulator names the saves of a game by the id in the game's file: `GAME_ID` for folders that begin with it,
 * `GCI` for the files of a GameCube's memory card.
 */
export type FolderRule = 'GAME_ID' | 'GCI'

/** Null when the game's file holds no id. Throws when the file cannot be read. */
export async function folderFormatRead(
  rule: FolderRule,
  { systemCode, path }: Pick<UserFile, 'systemCode' | 'path'>,
): Promise<SaveFormat | null> {
  const id = await discGameIdRead(systemCode, path)
  if (!id) return null
  return rule === 'GCI'
    ? { type: 'GCI', gameCode: id.slice(0, 4) }
    : { type: 'FOLDERS', names: [id], isBeginning: true }
}
