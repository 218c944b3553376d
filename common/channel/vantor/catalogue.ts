/*
 * Types the calls that read systems, the game catalogue and the player's usage events, and the few
 * that hide entries or request a description. Every call resolves to a ServiceAnswer. The two
 * title searches differ in their result: gamesSearch pairs each game with the player's own record
 * of it, while gamesCatalogGet requires a system and answers bare games.
 */
import type { IniTemplateType, OsType, SystemCodeType, UsageEntityType, UsageEventType } from '../../enumerations'
import type {
  CatalogDbRow,
  CatalogMameRow,
  CatalogTitleRow,
  EmulatorFile,
  Game,
  Id,
  System,
  SystemFile,
  UsageEvent,
  UserGame,
} from '../../records'
import type { ServiceAnswer } from '../../serviceAnswer'

// Systems, the game catalogue, and what the player did with it.
export interface VantorCatalogueCalls {
  /**
   * Both filters are optional but the query is not, so pass an empty object to ask without a
   * filter.
   */
  catalogMameGet(query: { systemCode?: SystemCodeType; version?: string }): Promise<ServiceAnswer<CatalogMameRow[]>>
  catalogWithGamesGet(query: { systemCode: SystemCodeType }): Promise<ServiceAnswer<CatalogTitleRow[]>>
  catalogWithDbGet(query: { systemCode: SystemCodeType }): Promise<ServiceAnswer<CatalogDbRow[]>>
  systemsGet(): Promise<ServiceAnswer<SystemsAnswer>>
  systemGet(systemCode: SystemCodeType): Promise<ServiceAnswer<System>>
  systemFilesGet(systemCode: SystemCodeType): Promise<ServiceAnswer<SystemFile[]>>
  emulatorFilesGet(
    emulatorId: Id,
    query?: { os?: OsType; type?: IniTemplateType },
  ): Promise<ServiceAnswer<EmulatorFile[]>>
  gameGet(gameId: Id): Promise<ServiceAnswer<Game>>
  /**
   * The query is a bare object, so the compiler does not notice a misspelt filter name.
   */
  gamesGet(query?: object): Promise<ServiceAnswer<{ data: Game[]; total: number }>>
  // Searches the player's library.
  gamesSearch(query: { title: string; limit?: number; page?: number }): Promise<ServiceAnswer<GameSearchHit[]>>
  // Searches the catalogue of one system.
  gamesCatalogGet(query: { title: string; systemCode: SystemCodeType; limit?: number }): Promise<ServiceAnswer<Game[]>>
  /**
   * Null is a regular answer. The create call below returns only a flag and a message, so the text
   * itself is read here.
   */
  gameResearchDescriptionGet(gameId: Id): Promise<ServiceAnswer<{ research: string | null }>>
  gameResearchDescriptionCreate(gameId: Id): Promise<ServiceAnswer<{ skipped: boolean; message: string }>>
  eventsGet(query: UsageEventsQuery): Promise<ServiceAnswer<UsageEvent[]>>
  eventHide(body: object): Promise<ServiceAnswer<{ updated: number }>>
  recentlyPlayedGet(query?: { limit?: number; sortOrder?: string }): Promise<ServiceAnswer<UserGame[]>>
  /**
   * The body states the wanted visibility, whereas userGamesHide flips whatever is set.
   */
  recentlyPlayedHide(body: { gameId: Id; isHidden: boolean }): Promise<ServiceAnswer<unknown>>
}

export interface SystemsAnswer {
  // All systems, in the order in which they are shown, and the same by maker.
  systems: System[]
  /**
   * Looking up a maker by name can give undefined at run time, although the type promises a list.
   */
  systemsGrouped: Record<string, System[]>
  // Those in which the player has files.
  data: System[]
  total: number
}

export interface GameSearchHit {
  game: Game
  /**
   * May be missing or null; a test with == null covers both.
   */
  userGame?: UserGame | null
}

export interface UsageEventsQuery {
  event?: UsageEventType
  entityType?: UsageEntityType
  /**
   * An id does not tell what kind of record it belongs to, so send entityType with it.
   */
  entityId?: Id
  limit?: number
  uniqueEntities?: boolean
  includeHidden?: boolean
}
