import type { UserFile } from '../../common/records'
import type { StoredRecords } from '../store/recordKinds'
import { type GameContext, gamesByIds } from './games'

/** Files as callers see them, with their games. `isBrief` leaves out the games' assets. */
export function userFileRecords(context: GameContext, files: StoredRecords['userFile'][], isBrief = false): UserFile[] {
  const games = gamesByIds(
    context,
    files.flatMap((file) => file.gameId ?? []),
    isBrief,
  )
  return files.map(({ accountId: _, ...file }) => {
    const game = file.gameId ? games.get(file.gameId) : undefined
    return game ? { ...file, game } : file
  })
}
