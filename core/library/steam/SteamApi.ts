// What the Steam client on this computer knows: its games, and the account that is signed in.
import { join } from 'node:path'
import type { ServiceOf } from '../../../common/channel/ChannelCalls'
import type { SteamCalls, SteamDetectionResult, SteamLibrary } from '../../../common/channel/steam'
import { blockGet, textGet } from '../../../workers/readers/steam/parseVdf'
import { type SteamEnvironment, SteamReader } from '../../../workers/readers/steam/SteamReader'
import { loggerGet } from '../../system/LoggerApi'

/**
 * Each lookup begins with `findSteamPath`, and a computer without Steam gets an ordinary answer:
 * empty lists, false or null. The class keeps no results of its own between calls.
 */
export class SteamApi extends SteamReader implements ServiceOf<SteamCalls> {
  constructor(environment?: SteamEnvironment) {
    super('[ApiSteam]', loggerGet(), environment)
  }

  async detectSteamGames(): Promise<SteamDetectionResult> {
    const steamPath = await this.findSteamPath()
    if (!steamPath) return { found: false, steamPath, libraries: [], games: [] }
    const libraries = await this.parseLibraryFolders(steamPath)
    // The libraries are read side by side, yet `Promise.all` keeps their order, so the games come
    // out library by library. A game that lies in two libraries is listed twice.
    const games = (await Promise.all(libraries.map((library) => this.parseLibraryGames(library)))).flat()
    this.log.info(`${this.tag} Detected ${games.length} Steam games across ${libraries.length} libraries`)
    return { found: true, steamPath, libraries, games }
  }

  async isSteamInstalled(): Promise<boolean> {
    return (await this.findSteamPath()) !== null
  }

  async getSteamLibraries(): Promise<SteamLibrary[]> {
    const steamPath = await this.findSteamPath()
    return steamPath ? this.parseLibraryFolders(steamPath) : []
  }

  /** The SteamID of the account that was used last, for which the service knows the games. */
  async getLoggedInSteamId(): Promise<string | null> {
    const steamPath = await this.findSteamPath()
    if (!steamPath) {
      this.log.info(`${this.tag} Cannot get Steam ID - Steam not found`)
      return null
    }
    const content = await this.fileParse(join(steamPath, 'config', 'loginusers.vdf'), 'Error reading loginusers.vdf')
    if (!content) return null
    // Without a block of users the list is empty, which ends in the warning below and null.
    const users = Object.entries(blockGet(content, 'users', 'Users') ?? {})
    // This count still includes the plain text entries that the next step leaves out.
    this.log.info(`${this.tag} Parsed loginusers.vdf users count: ${users.length}`)
    // Accounts are nested blocks under their SteamID. A text value beside them, such as a `count`
    // of "2", is no account.
    const accounts = users.flatMap(([id, user]) => (typeof user === 'object' ? [{ id, user }] : []))
    const isMostRecent = ({ user }: (typeof accounts)[number]) =>
      textGet(user, 'MostRecent') === '1' || textGet(user, 'mostrecent') === '1'
    // With no account flagged as most recent, the first one in the file is taken. Of A with "0"
    // and B with "1" it is B; of A and B without flags it is A.
    const account = accounts.find(isMostRecent) ?? accounts[0]
    if (account) this.log.info(`${this.tag} Found logged-in Steam ID: ${account.id}`)
    else this.log.warn(`${this.tag} No Steam users found in loginusers.vdf`)
    return account?.id ?? null
  }
}
