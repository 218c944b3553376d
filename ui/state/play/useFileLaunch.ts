import { useNavigate } from 'react-router'
import { OsType, SystemCodeType } from '../../../common/enumerations'
import type { Id, UserFile } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { ipcErrorMessage } from '../loader/channelErrors'
import { useGamePlay } from './GamePlayProvider'
import { useFileLauncher, WEB_PLAY_PATH } from './useFileLauncher'

/**
 * Starts a file of the player's library, in the in-app emulator or by the core's job queue. Every play button is blocked
 * from the call on; a launch that does not come about is told and frees them.
 */
export function useFileLaunch(): (file: UserFile, gameId: Id | undefined) => Promise<void> {
  const { setIsGamePlaying } = useGamePlay()
  const fileLauncherGet = useFileLauncher()
  const navigate = useNavigate()

  const launch = async (file: UserFile, gameId: Id | undefined): Promise<boolean> => {
    const { launcher, refusal } = fileLauncherGet(file)
    if (!launcher) throw new Error(refusal)
    if (launcher.os !== OsType.WEB) {
      const { execJobId } = await ipc.apiJobQueue.launchChainAdd(file, launcher)
      if (!execJobId) throw new Error('Could not start the game.')
      return true
    }
    if (!gameId) throw new Error('Game id is missing. Please reload and try again.')
    const href = `${WEB_PLAY_PATH}?id=${gameId}&userFileId=${file.id}`
    // The N64 core wants a freshly loaded page.
    if (file.systemCode === SystemCodeType.N64) window.location.assign(href)
    else navigate(href)
    return false
  }

  return async (file, gameId) => {
    setIsGamePlaying(true)
    try {
      const isQueued = await launch(file, gameId)
      if (!isQueued) setIsGamePlaying(false)
    } catch (error) {
      setIsGamePlaying(false)
      toastError(ipcErrorMessage(error, 'Could not launch game.'))
    }
  }
}
