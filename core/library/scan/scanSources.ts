// Loads what scans of PC and Switch games need besides their folders: the games of the Steam account, and the path of
// the Switch key file. A failure is logged, and the scan goes on without them.
import { join } from 'node:path'
import type { UserEmulatorsResponse } from '../../../common/records'
import { apiErrorMessageGet, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { SteamOwnedGame } from '../../../workers/protocol/WorkerJobs'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'
import type { SteamApi } from '../steam/SteamApi'

const log = (message: string) => loggerGet().info(`[WorkerScan] ${message}`)
const warn = (message: string) => loggerGet().warn(`[WorkerScan] ${message}`)

/** The games of the Steam account that was used last on this computer. */
export async function steamOwnedGamesGet(
  steam: Pick<SteamApi, 'getLoggedInSteamId'>,
  vantor: Pick<VantorApi, 'steamOwnedGamesGet'>,
): Promise<SteamOwnedGame[]> {
  const steamId = await steam.getLoggedInSteamId()
  if (!steamId) {
    log('No Steam ID found, skipping owned games fetch')
    return []
  }
  log(`Fetching Steam owned games for Steam ID: ${steamId}`)
  try {
    const answer = await vantor.steamOwnedGamesGet(steamId)
    if (answer && 'success' in answer && answer.success) {
      log(`Got ${answer.games.length} owned games from Steam API`)
      // The files of the Steam client hold app ids as text.
      return answer.games.map(({ appId, name }) => ({ appId: String(appId), name }))
    }
    warn(`Steam API returned error: ${apiErrorMessageGet(answer, String(answer?.error))}`)
  } catch (error) {
    warn(`Failed to fetch Steam owned games: ${(error as Error).message}`)
  }
  return []
}

/** Where the keys for Switch games lie: with the BIOS files of the emulator that the player uses for them. */
export async function switchProdKeysPathGet(vantor: Pick<VantorApi, 'userEmulatorsGet'>): Promise<string | null> {
  try {
    const emulators = serviceAnswerOrThrow(await vantor.userEmulatorsGet({ systemCode: 'SWITCH', primary: true }))
    const folder = switchEmulatorOf(emulators)?.pathBios?.trim()
    if (folder) {
      const path = join(folder, 'prod.keys')
      log(`Resolved Switch prod.keys path: ${path}`)
      return path
    }
    warn('No primary Switch emulator bios path configured; scanner will use fallback prod.keys discovery')
  } catch (error) {
    warn(`Failed to resolve Switch prod.keys path from emulator config: ${(error as Error).message}`)
  }
  return null
}

function switchEmulatorOf({ launcherChoiceBySystem, installedUserEmulators }: UserEmulatorsResponse) {
  const choice = launcherChoiceBySystem.SWITCH
  if (choice && 'userEmulatorId' in choice)
    return installedUserEmulators.find(({ userEmulatorId }) => userEmulatorId === choice.userEmulatorId)
  return installedUserEmulators.find(({ supportedSystems }) => supportedSystems.includes('SWITCH'))
}
