import type { UserGame } from '../../../common/records'
import type { GameStates } from './GameStates'
import type { LaunchedGame } from './gameLaunch'

/** The running game with everything that saves and observes it. */
export interface RunningGame extends LaunchedGame {
  userGame: UserGame
  /** Null in a challenge, whose game is not the player's. */
  states: GameStates | null
  listenersRemove(): void
  /** The core has closed the game, and its saves are safe. */
  isFinished?: boolean
  /** The player has chosen to leave although progress is lost. */
  isLossAccepted?: boolean
}
