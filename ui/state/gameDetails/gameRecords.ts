import type { Game, Id, UserGame } from '../../../common/records'
import { isServiceFailure, serviceContentOrThrow } from '../../../common/serviceAnswer'

/** A game of the catalogue with the player's side of it. */
export interface GameRecords {
  game: Game
  /** Null for a game that is not in the library. */
  userGame: UserGame | null
}

export async function gameRecordsLoad(gameId: Id): Promise<GameRecords> {
  const [game, userGame] = await Promise.all([gameLoad(gameId), userGameLoad(gameId)])
  return { game, userGame }
}

export const gameLoad = async (gameId: Id): Promise<Game> =>
  serviceContentOrThrow(await ipc.apiVantor.gameGet(gameId), 'The game could not be loaded.')

/** The player's side of a game; null when the game is not in the library, which the service answers with a 404. */
export async function userGameLoad(gameId: Id): Promise<UserGame | null> {
  const answer = await ipc.apiVantor.userGameGet(gameId)
  if (isServiceFailure(answer) && answer?.statusCode === 404) return null
  return serviceContentOrThrow(answer, 'The game of the library could not be loaded.')
}
