import type {
  CollectionType,
  GameInputProfileType,
  PlaylistKind,
  RegionType,
  SystemCodeType,
  UserFileMatchModeType,
  UserFileMatchSourceType,
  UserFileSourceType,
} from '../enumerations'
import type { Id, Time, Url } from './basics'
import type { Game } from './games'

export interface UserFolder {
  // STEAM_FOLDER_ID stands for all Steam games.
  id: Id
  path: string
  systemCode: SystemCodeType
  numFiles: number
}

export interface ScannedUserFile {
  folderId: Id
  path: string
  systemCode: SystemCodeType
  title: string
  catalogId: string | null
  fileHash?: string | null
  steamAppId?: string | null
  steamLibraryPath?: string | null
}

export interface UserFile {
  id: Id
  folderId: Id
  systemCode: SystemCodeType
  computerName: string
  // Absolute, on the computer that scanned it. Steam games: their folder, or steam://<app id>.
  path: string
  title: string | null
  version: string | null
  // Both read from the file name by the service.
  region: RegionType
  discNumber: number | null
  source: UserFileSourceType
  gameId: Id | null
  catalogId: string | null
  // Only on matched files.
  game?: Game | null
  // The hash by which RetroAchievements knows the file.
  fileHash: string | null
  steamAppId?: string | null
  steamLibraryPath?: string | null
  // Anything but true lets the clean-up job remove the file.
  isSupported: boolean
  matchMode: UserFileMatchModeType
  matchPercent: number
  matchSource: UserFileMatchSourceType | null
  sortScore: number
  parentId: Id | null
  numChildren: number
  overrideUserEmulatorId: Id | null
  overrideUserEmulatorCoreId: Id | null
  emulatorCommands: EmulatorCommands | null
}

// How the player wants one file to be started.
export interface EmulatorCommands {
  cmdFile?: string | null
  nativePc?: {
    args?: string | string[] | null
    cwd?: string | null
    useWindowsShell?: boolean | string | null
    preLaunch?: { command: string; args?: string | string[] | null; cwd?: string | null; waitForExit?: boolean | null }
  }
}

// A game in the player's library. Calls name it by gameId, the id of the catalogue game.
export interface UserGame {
  id: Id
  gameId: Id
  systemCode: SystemCodeType
  game: Game
  userFiles: UserFile[]
  // The player's own choices; null leaves the catalogue's.
  title: string | null
  titleSort: string | null
  defaultUserFileId: Id | null
  inputProfileOverride: GameInputProfileType | null
  urlFrontCoverPortrait: Url | null
  urlLogo: Url | null
  urlBackground: Url | null
  // False: the player has hidden the game on this computer.
  isSupported: boolean
  timesPlayedCount: number
  minutesPlayedCount: number
  recentlyPlayedAt: Time | null
}

export interface UserCollection {
  id: Id
  kind: PlaylistKind
  title: string
  // The same as title and kind, for readers of curated collections.
  name: string
  type: string
  slug: string
  description: string | null
  sortOrder: number
  numItems?: number | null
  gameCount: number
  collectionGames: CollectionGame[]
}

export interface CollectionGame {
  id: Id
  collectionId: Id
  gameId: Id
  game: Game
  order: number
  sortOrder: number
}

export interface CollectionGamesPage {
  collectionId: Id
  kind: PlaylistKind
  title: string
  items: CollectionGame[]
  // `total` counts the games that pass the filter, `numItems` all of them.
  total: number
  numItems: number
}

// A curated collection or franchise.
export interface Collection {
  id: Id
  name: string
  slug: string
  type: CollectionType
  // "STATS": the popular games of one system.
  sourceType: string
  scope?: 'user' | null
  description: string | null
  urlFrontCover: Url | null
  gameCount: number
  // Left out in lists of collections.
  collectionGames?: CollectionGame[] | null
}
