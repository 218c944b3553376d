import type { Id } from '../../../common/records'
import type { useGameDetailsStore } from '../../state/gameDetails/GameDetailsStore'
import type { WebEmulatorSession } from '../../webEmulator/session/WebEmulatorSession'
import { launchErrorMessage } from './launchErrorMessage'

interface PlayerCourse {
  session: Pick<WebEmulatorSession, 'serverIsRunning' | 'launchError' | 'hasCrashed'>
  gameId: Id | null
  userFileId: Id | null
  details: Pick<ReturnType<typeof useGameDetailsStore.getState>, 'game' | 'userGame' | 'error'>
}

interface Trouble {
  title: string
  text: string
}

/** Why no game can be played, or why it has stopped; null while one runs or is loading. */
export function playerTroubleFind({ session, gameId, userFileId, details }: PlayerCourse): Trouble | null {
  if (session.serverIsRunning === false)
    return {
      title: 'Server is not running',
      text: `The web emulator requires the server to be running. The next PLAY tries again to start it. ${session.launchError ?? ''}`,
    }
  if (session.hasCrashed)
    return {
      title: 'The game has stopped',
      text: 'Its emulator has crashed. Leave, and start the game again. If it stops each time, its file may be damaged.',
    }
  const text = launchFailureText()
  return text === null ? null : { title: 'Could not start this game', text }

  function launchFailureText(): string | null {
    if (session.launchError !== null) return launchErrorMessage(session.launchError)
    if (!gameId || !userFileId) return 'No game was chosen. Open a game in your library and press PLAY.'
    if (details.error !== null) return `The details of this game could not be loaded. ${details.error}`
    if (details.game && !details.userGame) return 'This game is not in your library.'
    return null
  }
}
