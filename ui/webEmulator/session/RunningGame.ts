import type { UserGame } from '../../../common/records'
import type { GameStates } from './GameStates'
import type { LaunchedGame } from './gameLaunch'

/** The game that runs in the player's screen, with all that saves and watches it. */
export interface RunningGame extends LaunchedGame {
  userGame: UserGame
  states: GameStates
  listenersRemove(): void
  /** Its core is closed, and what it has written was kept. */
  isFinished?: boolean
  /** The player leaves although it costs him progress. */
  isLossAccepted?: boolean
}
