// Steam starts the game and keeps its saves. The program only asks for it, and looks when it has ended.
import { isSteamAddress } from '../../../common/library/steamGames'
import type { UserFile } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'
import { steamGameIsRunning } from '../process/steamGameIsRunning'
import type { LaunchCommand } from './LauncherBase'
import { NativePcLauncher } from './NativePcLauncher'

const POLLING_INTERVAL_MS = 3000
/** How long a game may stay unseen. Steam may load an update before it starts one. */
const UNSEEN_LIMIT_MS = 5 * 60_000
/** For a game that is not installed Steam only asks a question, and no other game could be started meanwhile. */
const UNSEEN_LIMIT_ADDRESS_MS = 30_000

export class SteamLauncher extends NativePcLauncher {
  override get supportsPlaytimeTracking() {
    return false
  }

  override programUsesGet() {
    return []
  }

  /** The Steam client takes an address; there is no program to start. */
  override execArgsGet(userFile: UserFile): LaunchCommand {
    return { clFlags: [], clArgs: [], execCommand: `steam://run/${this.extractSteamAppId(userFile)}`, spawnArgs: {} }
  }

  extractSteamAppId({ steamAppId, catalogId }: UserFile): string {
    const appId = String(steamAppId || catalogId || '')
    // The id becomes part of a `steam://` URL, which can start other things than games.
    if (!/^\d+$/.test(appId)) throw new Error('Steam App ID not found for this game')
    return appId
  }

  /** `onEnd` is called once, when the game that was seen running is gone or never came. */
  async launchSteamGame(userFile: UserFile, onEnd: () => void) {
    const appId = this.extractSteamAppId(userFile)
    const { execCommand: url } = this.execArgsGet(userFile)
    loggerGet().info(`Launching Steam game: ${url}`)
    await this.services.externalOpen(url)
    const unseenLimitMs = isSteamAddress(userFile.path) ? UNSEEN_LIMIT_ADDRESS_MS : UNSEEN_LIMIT_MS
    let seenAt = Date.now()
    let isSeen = false
    const runningCheck = async () => {
      const isRunning = await steamGameIsRunning(appId, userFile)
      if (isRunning) [isSeen, seenAt] = [true, Date.now()]
      const isEnded = (isSeen && isRunning === false) || Date.now() - seenAt >= unseenLimitMs
      if (!isEnded) {
        setTimeout(runningCheck, POLLING_INTERVAL_MS).unref()
        return
      }
      loggerGet().info(`[Steam] Game exited (appId: ${appId})`)
      onEnd()
    }
    setTimeout(runningCheck, POLLING_INTERVAL_MS).unref()
  }
}
