import { useNavigate } from 'react-router'
import { OsType, SystemCodeType } from '../../../common/enumerations'
import type { Id, UserFile } from '../../../common/records'
import { toastError } from '../../kit/AppToasts'
import { emulatorsExpect } from '../emulators/emulatorsLoad'
import { emulatorIsThere } from '../emulators/emulatorsMissingFind'
import type { LaunchableFile } from '../emulators/launcherResolve'
import { useUserEmulatorStore } from '../emulators/UserEmulatorStore'
import { ipcErrorMessage } from '../loader/channelErrors'
import { useGamePlay } from './GamePlayProvider'

/** Why a file cannot be started. */
export function launcherMissingText(file: LaunchableFile): string {
  const missing = useUserEmulatorStore.getState().getEmulatorMissing(file)
  if (!missing) return `Install an emulator for ${file.systemCode} from the emulators page first.`
  const { emulator, path } = missing.userEmulator
  const title = missing.core?.emulatorCore.title ?? emulator?.title ?? 'The emulator'
  return missing.isAppManaged
    ? `${title} is no longer on this computer.`
    : `${title} is no longer in its folder: ${path}`
}

async function launcherGet(file: LaunchableFile) {
  await emulatorsExpect()
  const store = useUserEmulatorStore.getState
  const missing = store().getEmulatorMissing(file)
  // The disk on which the emulator lies may be back.
  if (missing && (await emulatorIsThere(missing.userEmulator))) await store().refreshEmulators()
  return store().getLauncherForUserFile(file)
}

export interface FileLaunchOptions {
  /** Where the in-app emulator plays the file, with a way back of the screen's own. */
  playHref?: string
  /** Starts an emulator at once, without the job queue, and so without a look for newer save states in the cloud. */
  isDirect?: boolean
}

/**
 * Starts a file of the player's library, in the in-app emulator or by the core's job queue. Every play button is blocked
 * from the call on; a launch that does not come about is told and frees them.
 */
export function useFileLaunch(): (
  file: UserFile,
  gameId: Id | undefined,
  options?: FileLaunchOptions,
) => Promise<void> {
  const { setIsGamePlaying } = useGamePlay()
  const navigate = useNavigate()

  const launch = async (
    file: UserFile,
    gameId: Id | undefined,
    { playHref, isDirect = false }: FileLaunchOptions,
  ): Promise<boolean> => {
    const launcher = await launcherGet(file)
    if (!launcher) throw new Error(launcherMissingText(file))
    // The core tells the player itself why a game could not be started.
    if (launcher.os !== OsType.WEB && isDirect) return (await ipc.apiEmulator.gamePlay(file, launcher)).success
    if (launcher.os !== OsType.WEB) {
      const { execJobId } = await ipc.apiJobQueue.launchChainAdd(file, launcher)
      if (!execJobId) throw new Error('Could not start the game.')
      return true
    }
    if (!gameId) throw new Error('Game id is missing. Please reload and try again.')
    const href = playHref ?? `/webEmulator/play?id=${gameId}&userFileId=${file.id}`
    // The N64 core wants a freshly loaded page.
    if (file.systemCode === SystemCodeType.N64) window.location.assign(href)
    // A second press, before the button is gone, must not leave a second step to go back.
    else navigate(href, { replace: window.location.pathname === '/webEmulator/play' })
    return false
  }

  return async (file, gameId, options = {}) => {
    setIsGamePlaying(true)
    try {
      const isStarted = await launch(file, gameId, options)
      if (!isStarted) setIsGamePlaying(false)
    } catch (error) {
      setIsGamePlaying(false)
      toastError(ipcErrorMessage(error, 'Could not launch game.'))
    }
  }
}
