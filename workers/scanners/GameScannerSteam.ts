// Finds the player's Steam games: those installed on this computer, and those that the Steam account owns.
import { extname } from 'node:path'
import type { SteamInstalledGame, SteamLibrary } from '../../common/channel/steam'
import { isSteamAddress, STEAM_FOLDER_ID, steamAddressOf } from '../../common/library/steamGames'
import type { ScannedUserFile, System } from '../../common/records'
import { logger } from '../protocol/logger'
import type { SteamOwnedGame } from '../protocol/WorkerJobs'
import { type SteamEnvironment, SteamReader } from '../readers/steam/SteamReader'
import type { ScannerOptions } from './GameScannerBase'

export interface SteamScannerOptions extends ScannerOptions, SteamEnvironment {
  /**
   * Left out or empty, the scan lists installed games alone.
   */
  steamOwnedGames?: readonly SteamOwnedGame[]
}

// App ids of what Steam installs for its games: the common redistributables and three Linux runtimes.
const EXCLUDED_APP_IDS = new Set(['228980', '1070560', '1391110', '1628350'])

/**
 * SteamReader finds the client and reads its libraries; this class drops what is no game and
 * merges the rest with the owned games. In filesScan the installed games are collected first, by
 * app id, because the merge looks up each owned game among them.
 */
export class GameScannerSteam extends SteamReader {
  constructor(
    private readonly system: Pick<System, 'code'>,
    private readonly options: SteamScannerOptions = {},
  ) {
    super('[SteamScanner]', logger, options)
  }

  /**
   * Filtering here keeps the excluded apps out of the map of installed games, and so out of its
   * counts and progress totals. Owned games do not pass through here and are filtered in
   * gamesMerge.
   */
  override async parseLibraryGames(library: Pick<SteamLibrary, 'path'>): Promise<SteamInstalledGame[]> {
    const games = await super.parseLibraryGames(library)
    return games.filter(({ appId, name }) => {
      const isGame = !EXCLUDED_APP_IDS.has(appId)
      if (!isGame) logger.info(`[SteamScanner] Skipping non-game app: ${name} (${appId})`)
      return isGame
    })
  }

  async filesScan(): Promise<ScannedUserFile[]> {
    logger.info('[SteamScanner] Starting Steam scan...')
    logger.info(`[SteamScanner] Checking default paths: ${this.getSteamDefaultPaths().join(', ')}`)
    const installed = await this.installedGamesGet()
    const owned = this.options.steamOwnedGames ?? []
    logger.info(
      owned.length
        ? `[SteamScanner] Merging with ${owned.length} owned games from Steam API`
        : '[SteamScanner] No Steam API data, using locally installed games only',
    )
    const files = this.gamesMerge(installed, owned)
    // These numbers serve the log and do not affect the result.
    const numOfAddresses = files.filter(({ path }) => isSteamAddress(path)).length
    logger.info(
      `[SteamScanner] Scan complete: ${files.length} games (${installed.size} installed, ${owned.length} from API)`,
    )
    logger.info(
      `[SteamScanner] Output breakdown: localPaths=${files.length - numOfAddresses}, steamSchemePaths=${numOfAddresses}, ` +
        `pathsWithoutExtension=${files.filter(({ path }) => !extname(path)).length}`,
    )
    return files
  }

  /** By app id; of a game in two libraries the later copy counts. */
  private async installedGamesGet(): Promise<Map<string, SteamInstalledGame>> {
    const games = new Map<string, SteamInstalledGame>()
    const steamPath = await this.findSteamPath()
    if (!steamPath) logger.info('[SteamScanner] Steam not found in any default path')
    // Without a client the list of libraries is empty, and the scan goes on with the owned games.
    for (const library of steamPath ? await this.parseLibraryFolders(steamPath) : []) {
      logger.info(`[SteamScanner] Scanning library: ${library.path}`)
      const found = await this.parseLibraryGames(library)
      logger.info(`[SteamScanner] Found ${found.length} games in ${library.path}`)
      // Replacing an entry of a Map keeps its place, so a game found again in a later library gets
      // the new path but its old position.
      for (const game of found) games.set(game.appId, game)
    }
    logger.info(`[SteamScanner] Found ${games.size} locally installed games`)
    return games
  }

  /** The account's games, then those that only this computer knows, such as free ones. */
  private gamesMerge(
    installed: ReadonlyMap<string, SteamInstalledGame>,
    owned: readonly SteamOwnedGame[],
  ): ScannedUserFile[] {
    const files: ScannedUserFile[] = []
    for (const [at, { appId, name }] of owned.entries()) {
      // Skipping comes before the progress call, so the count can jump, for example from 1/4 to
      // 3/4.
      if (EXCLUDED_APP_IDS.has(appId)) continue
      this.options.onProgress?.(at + 1, owned.length)
      const game = installed.get(appId)
      // The account's name goes before the local one, which helps out when the first is empty. An
      // owned id that occurs twice gives two records.
      files.push(this.fileCreate(appId, name || game?.name || '', game))
    }
    const ownedIds = new Set(owned.map(({ appId }) => appId))
    for (const [at, game] of [...installed.values()].entries()) {
      // With owned games the first loop has already reported against their number, and counting
      // here would start again from 1 with another total.
      if (!owned.length) this.options.onProgress?.(at + 1, installed.size)
      // Games that are also owned got their record above, with the installed path.
      if (!ownedIds.has(game.appId)) files.push(this.fileCreate(game.appId, game.name, game))
    }
    return files
  }

  private fileCreate(appId: string, title: string, game?: SteamInstalledGame): ScannedUserFile {
    return {
      folderId: STEAM_FOLDER_ID,
      path: game?.fullPath ?? steamAddressOf(appId),
      systemCode: this.system.code,
      title,
      catalogId: appId,
      steamAppId: appId,
      ...(game && { steamLibraryPath: game.libraryPath }),
    }
  }
}
