// Catalogues, games, systems, and what the player did with them.
import type { VantorCatalogueCalls } from '../../../common/channel/vantor/catalogue'
import type { CatalogPcRow, Id } from '../../../common/records'
import type { ServiceAnswer } from '../../../common/serviceAnswer'
import { serviceTable } from './ServiceRow'

/**
 * One game's play on one computer. The two numbers hold what was added, not running totals, so a
 * caller must not put a game's overall play time here.
 */
export interface PlayStatsEntry {
  gameId: Id
  computerName: string
  timesPlayedIncrement: number
  minutesPlayedIncrement: number
}

/**
 * `success` and `error` belong to this payload and are separate from the `ServiceAnswer` around
 * it, so look at both levels before using `games`.
 */
interface SteamOwnedGames {
  success: boolean
  games: { appId: string; name: string }[]
  error?: string
}

/** Operations that only the core uses: the UI's channel does not offer them. */
interface CoreCalls {
  catalogPcGet(): Promise<ServiceAnswer<CatalogPcRow[]>>
  /**
   * The plain string gets its field name from `sends: ['steamId']` in the row below.
   */
  steamOwnedGamesGet(steamId: string): Promise<ServiceAnswer<SteamOwnedGames>>
  /**
   * The list is wrapped in an object, which the row sends as a record. The answer gives only a
   * number, not which entries were processed.
   */
  playStatsSync(body: { entries: PlayStatsEntry[] }): Promise<ServiceAnswer<{ processed: number }>>
}

/**
 * The intersection lets one table serve both the UI's operations and the core's own. A new
 * operation that the UI must not see belongs in `CoreCalls`, not in the channel type.
 * `catalogPcGet` takes no query, unlike the other three catalogue rows.
 */
export const catalogueTable = serviceTable<VantorCatalogueCalls & CoreCalls>()({
  catalogMameGet: { call: 'GET /account/catalogs/MAME', sends: 'record' },
  catalogWithGamesGet: { call: 'GET /account/catalogs/SYSTEM_WITH_GAMES', sends: 'record' },
  catalogWithDbGet: { call: 'GET /account/catalogs/SYSTEM_WITH_DB', sends: 'record' },
  catalogPcGet: { call: 'GET /account/catalogs/PC' },

  gameGet: { call: 'GET /account/games/{gameId}' },
  gameResearchDescriptionGet: { call: 'GET /account/games/{gameId}/research/description' },
  gameResearchDescriptionCreate: { call: 'POST /account/games/{gameId}/research/description' },
  gamesGet: { call: 'GET /account/games', sends: 'record' },
  gamesSearch: { call: 'GET /account/games/search', sends: 'record' },
  gamesCatalogGet: { call: 'GET /account/games-catalog', sends: 'record' },
  systemsGet: { call: 'GET /account/systems', isBare: true },
  systemGet: { call: 'GET /account/systems/{systemCode}', isBare: true },
  systemFilesGet: { call: 'GET /account/systems/{systemCode}/files' },
  emulatorFilesGet: { call: 'GET /account/emulators/{emulatorId}/files', sends: 'record' },
  steamOwnedGamesGet: { call: 'GET /account/steam/owned-games', sends: ['steamId'] },

  eventsGet: { call: 'GET /account/events', sends: 'record' },
  playStatsSync: { call: 'POST /account/events/play-stats/sync', sends: 'record' },
  eventHide: { call: 'PUT /account/events/hide', sends: 'record' },
  recentlyPlayedGet: { call: 'GET /account/events/recently-played', sends: 'record' },
  recentlyPlayedHide: { call: 'PUT /account/events/recently-played/hide', sends: 'record' },
})
