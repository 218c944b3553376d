// Steam starts the game and keeps its saves. The program only asks for it, and looks when it has ended.
import type { UserFile } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'
import { steamGameIsRunning } from '../process/steamGameIsRunning'
import { NativePcLauncher } from './NativePcLauncher'

const POLLING_INTERVAL_MS = 3000
/** Steam may load an update before it starts the game. */
const START_LIMIT_MS = 5 * 60_000

export class SteamLauncher extends NativePcLauncher {
  override get supportsPlaytimeTracking() {
    return false
  }

  /** `onEnd` is called once, when the game that was seen running is gone or never came. */
  async launchSteamGame(userFile: UserFile, onEnd: () => void) {
    const appId = String(userFile.steamAppId || userFile.catalogId || '')
    // Whatever stands there becomes a part of an address that starts things.
    if (!/^\d+$/.test(appId)) throw new Error('Steam App ID not found for this game')
    const url = `steam://run/${appId}`
    loggerGet().info(`Launching Steam game: ${url}`)
    await this.services.externalOpen(url)
    const startedAt = Date.now()
    let isSeen = false
    const look = async () => {
      const isRunning = await steamGameIsRunning(appId, userFile)
      if (isRunning) isSeen = true
      const isAwaited = !isSeen && Date.now() - startedAt < START_LIMIT_MS
      if (isRunning !== false || isAwaited) {
        setTimeout(look, POLLING_INTERVAL_MS).unref()
        return
      }
      loggerGet().info(`[Steam] Game exited (appId: ${appId})`)
      onEnd()
    }
    setTimeout(look, POLLING_INTERVAL_MS).unref()
  }
}
