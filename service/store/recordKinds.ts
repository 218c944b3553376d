// What the service stores, and which fields of each kind are filtered or sorted by. Add a kind here and the store makes
// its table. Fields that only the service needs (accountId) never leave it: the endpoints build the records they answer.
import type { SystemCodeType, UserType } from '../../common/enumerations'
import type {
  AppRecord,
  BetaFeatures,
  Game,
  GameAsset,
  GameCheat,
  GameCheatSetting,
  System,
  UpdatePolicy,
  UsageEvent,
  UserEmulator,
  UserEmulatorCore,
  UserEmulatorFileOverride,
  UserEmulatorSave,
  UserFile,
  UserFileData,
  UserFileSave,
  UserFileState,
  UserGame,
} from '../../common/records'
import type { EmulatorCoreRow, EmulatorRow } from '../data/emulators'
import { type CommunityRecords, communityKinds } from './communityKinds'
import { type CurationRecords, curationKinds } from './curationKinds'

/** Seeded records of a computer carry this name until the first computer signs in and takes them over. */
export const UNCLAIMED_COMPUTER = '*'

interface Owned {
  accountId: string
}

export interface StoredAccount {
  id: string
  name: string
  email: string
  passwordHash: string | null
  tagline: string | null
  thumb: string | null
  banner: string | null
  type: UserType
  betaFeatures: BetaFeatures | null
  nsfwEnabled: boolean
  discordId: string | null
  raUsername: string | null
  country: string
  createdAt: string
  /** Seeded records wait for their first computer. */
  isUnclaimed?: boolean
  /** Offered on the sign-in page, with this line under the name. */
  demoText?: string
}

export interface StoredGame {
  id: string
  title: string
  titleSort: string
  titleCompare: string
  /** Lower case, without accents and signs: what searches look in. */
  searchText: string
  systemCode: SystemCodeType
  year: number | null
  rating: number | null
  description: string | null
  releaseType: string
  inputProfile: string | null
  idRa: number | null
  idIgdb: string | null
  idLaunchBox: string | null
  idSteam: string | null
  developers: string[]
  publishers: string[]
  composers: string[]
  genreSlug: string | null
  genreName: string | null
  isAdult: boolean
  region: string | null
  regionVersions: string[] | null
  hasCover: boolean
  /** MAME set, console serial or title id. */
  code: string | null
  parentCode: string | null
  titleParent: string | null
  /** Other names that files of the game go by. */
  aliases?: string[]
  research: string | null
  /** The curated collections that hold it. */
  collections: Game['collections']
  /** How many it has, where that differs from most games. */
  screenshots?: number
  /** Too little is known of it to find related games. */
  isUnrelated?: boolean
}

export interface StoredUserGame
  extends Owned,
    Omit<UserGame, 'game' | 'userFiles' | 'isSupported' | 'timesPlayedCount' | 'minutesPlayedCount'> {
  /** Of the title that the player sees. */
  sortKey: string
  searchText: string
  /** In the library without ever having had a file. */
  isEnsured: boolean
  timesPlayedCount: number
  minutesPlayedCount: number
  isRecentHidden: boolean
}

export interface StoredCollection extends Owned {
  id: string
  kind: 'FAVORITES' | 'DISCOVERY' | 'CUSTOM'
  title: string
  description: string | null
}

export interface StoredCuratedCollection {
  id: string
  name: string
  slug: string
  type: 'COLLECTION' | 'FRANCHISE'
  sourceType: string
  description: string | null
  hasCover: boolean
  gameIds: string[]
}

export interface StoredRecords extends CommunityRecords, CurationRecords {
  account: StoredAccount
  /** The id is the SHA-256 of the token. */
  session: Owned & { id: string; createdAt: string }
  deviceCode: {
    /** The SHA-256 of the code that the program polls with. */
    id: string
    userCode: string
    clientName: string
    expiresAt: number
    accountId: string | null
  }
  passwordRequest: Owned & { id: string; expiresAt: number }
  setting: { id: string; value: unknown }
  updatePolicy: UpdatePolicy & { id: string }
  appRecord: Owned & AppRecord
  upload: { id: string; kind: string; fileName: string; mime: string }
  system: System & { id: string }
  systemFile: { id: string; systemCode: SystemCodeType; file: string; fileExtension: string }
  emulator: EmulatorRow
  emulatorCore: EmulatorCoreRow
  userEmulator: Owned & UserEmulator
  userEmulatorCore: Owned & UserEmulatorCore & { computerName: string }
  launcherChoice: Owned & {
    id: string
    computerName: string
    /** The choice is made either for a system or for a game; the other field is null. */
    systemCode: SystemCodeType | null
    gameId: string | null
    emulatorExe?: 'steam' | 'native'
    userEmulatorId?: string
    userEmulatorCoreId?: string
  }
  userEmulatorFileOverride: Owned & UserEmulatorFileOverride
  userFolder: Owned & { id: string; computerName: string; systemCode: SystemCodeType; path: string }
  userFile: Owned & Omit<UserFile, 'game'>
  /** A file that has left the library while its saves stay. Other computers, or its next place, go on from them. */
  removedFile: StoredRecords['userFile']
  /** The id of the file at a place that a file was moved to or from. Without a record it is that of the place itself. */
  movedFile: { id: string; userFileId: string }
  /** The names that a file had before it was renamed. It has the id of the file. */
  formerNames: { id: string; names: string[] }
  game: StoredGame
  gameAsset: GameAsset
  userGame: StoredUserGame
  hiddenGame: Owned & { id: string; computerName: string; gameId: string }
  relatedGames: { id: string; gameIds: string[] }
  /** A game of another catalogue: IGDB, LAUNCHBOX, STEAM or RETROACHIEVEMENTS. */
  outsideGame: {
    id: string
    source: string
    recordId: string
    title: string
    titleCompare: string
    year: number | null
    systemCode: SystemCodeType
    linkedGameId: string | null
    developer?: string
    publisher?: string
  }
  steamProfile: { id: string; games: { appId: string; name: string }[] }
  collection: StoredCollection
  collectionGame: Owned & { id: string; collectionId: string; gameId: string }
  curatedCollection: StoredCuratedCollection
  userFileState: Owned & Omit<UserFileState, 'urlState' | 'urlThumb' | 'userFile'> & { hasThumb: boolean }
  userFileSave: Owned & Omit<UserFileSave, 'urlSave' | 'userGame' | 'userFile'>
  userEmulatorSave: Owned & Omit<UserEmulatorSave, 'urlSave'>
  userFileData: Owned & UserFileData & { id: string }
  gameCheat: Omit<GameCheat, 'userEnabled' | 'enabledGroupsJson' | 'disabledGroupsJson'>
  gameCheatSetting: Owned & GameCheatSetting & { id: string; gameId: string }
  usageEvent: Owned & UsageEvent & { id: string; createdAt: string; isHidden: boolean }
}

export type StoredKind = keyof StoredRecords

type Kinds = {
  [Kind in StoredKind]: {
    fields: readonly (keyof StoredRecords[Kind] & string)[]
    indexes: readonly (readonly (keyof StoredRecords[Kind] & string)[])[]
  }
}

export const recordKinds = {
  ...communityKinds,
  ...curationKinds,
  account: { fields: ['email', 'name'], indexes: [['email']] },
  session: { fields: ['accountId'], indexes: [['accountId']] },
  deviceCode: { fields: ['userCode', 'expiresAt'], indexes: [['userCode']] },
  passwordRequest: { fields: ['accountId'], indexes: [] },
  setting: { fields: [], indexes: [] },
  updatePolicy: { fields: [], indexes: [] },
  appRecord: { fields: ['accountId', 'computerName'], indexes: [['accountId', 'computerName']] },
  upload: { fields: ['kind'], indexes: [] },
  system: { fields: ['sortOrder'], indexes: [] },
  systemFile: { fields: ['systemCode'], indexes: [['systemCode']] },
  emulator: { fields: ['sortOrder', 'os', 'path'], indexes: [] },
  emulatorCore: { fields: ['sortOrder', 'emulatorId'], indexes: [['emulatorId']] },
  userEmulator: {
    fields: ['accountId', 'computerName', 'emulatorId', 'path'],
    indexes: [['accountId', 'computerName']],
  },
  userEmulatorCore: {
    fields: ['accountId', 'computerName', 'userEmulatorId', 'coreId'],
    indexes: [['accountId', 'computerName'], ['userEmulatorId']],
  },
  launcherChoice: {
    fields: ['accountId', 'computerName', 'systemCode', 'gameId', 'userEmulatorId', 'userEmulatorCoreId'],
    indexes: [['accountId', 'computerName'], ['userEmulatorId']],
  },
  userEmulatorFileOverride: {
    fields: ['accountId', 'computerName', 'userEmulatorId', 'userEmulatorCoreId', 'systemCode', 'os'],
    indexes: [['userEmulatorId']],
  },
  userFolder: {
    fields: ['accountId', 'computerName', 'systemCode', 'path'],
    indexes: [['accountId', 'computerName', 'systemCode']],
  },
  userFile: {
    fields: [
      'accountId',
      'computerName',
      'systemCode',
      'folderId',
      'path',
      'gameId',
      'title',
      'fileHash',
      'matchMode',
      'matchPercent',
      'steamAppId',
    ],
    indexes: [
      ['folderId', 'path'],
      ['accountId', 'gameId', 'computerName'],
      ['accountId', 'systemCode', 'computerName', 'path'],
      ['accountId', 'computerName', 'path'],
    ],
  },
  removedFile: { fields: ['accountId', 'systemCode', 'gameId', 'fileHash'], indexes: [['accountId', 'systemCode']] },
  movedFile: { fields: [], indexes: [] },
  formerNames: { fields: [], indexes: [] },
  game: {
    fields: [
      'systemCode',
      'titleSort',
      'searchText',
      'titleCompare',
      'genreSlug',
      'rating',
      'idRa',
      'isAdult',
      'code',
      'releaseType',
    ],
    indexes: [['systemCode', 'titleSort']],
  },
  gameAsset: { fields: ['gameId', 'userId'], indexes: [['gameId']] },
  userGame: {
    fields: [
      'accountId',
      'gameId',
      'systemCode',
      'sortKey',
      'searchText',
      'isEnsured',
      'recentlyPlayedAt',
      'isRecentHidden',
    ],
    indexes: [
      ['accountId', 'gameId'],
      ['accountId', 'systemCode', 'sortKey', 'id'],
      ['accountId', 'sortKey', 'id'],
      ['accountId', 'recentlyPlayedAt'],
    ],
  },
  hiddenGame: {
    fields: ['accountId', 'computerName', 'gameId'],
    indexes: [['accountId', 'computerName', 'gameId']],
  },
  relatedGames: { fields: [], indexes: [] },
  outsideGame: { fields: ['source', 'recordId', 'systemCode', 'linkedGameId'], indexes: [['source', 'recordId']] },
  steamProfile: { fields: [], indexes: [] },
  collection: { fields: ['accountId', 'kind'], indexes: [['accountId']] },
  collectionGame: {
    fields: ['accountId', 'collectionId', 'gameId'],
    indexes: [['collectionId', 'gameId']],
  },
  curatedCollection: { fields: ['type', 'sourceType', 'name', 'slug'], indexes: [['type']] },
  userFileState: {
    fields: [
      'accountId',
      'computerName',
      'userFileId',
      'fileName',
      'systemCode',
      'os',
      'sourceType',
      'createdAt',
      'title',
    ],
    indexes: [
      ['accountId', 'userFileId'],
      ['accountId', 'fileName'],
      ['accountId', 'createdAt'],
    ],
  },
  userFileSave: {
    fields: ['accountId', 'computerName', 'userFileId', 'slot', 'systemCode', 'createdAt', 'fileName', 'size'],
    indexes: [
      ['accountId', 'userFileId', 'slot'],
      ['accountId', 'createdAt'],
    ],
  },
  userEmulatorSave: {
    fields: ['accountId', 'computerName', 'userEmulatorId', 'slot', 'createdAt', 'fileName', 'size'],
    indexes: [['accountId', 'userEmulatorId', 'slot']],
  },
  userFileData: { fields: ['accountId', 'userFileId'], indexes: [['userFileId']] },
  gameCheat: { fields: ['gameId', 'systemCode', 'region'], indexes: [['gameId']] },
  gameCheatSetting: { fields: ['accountId', 'gameId', 'gameCheatId'], indexes: [['accountId', 'gameId']] },
  usageEvent: {
    fields: ['accountId', 'computerName', 'event', 'entityType', 'entityId', 'createdAt', 'isHidden'],
    indexes: [
      ['accountId', 'event', 'createdAt'],
      ['accountId', 'entityId'],
    ],
  },
} as const satisfies Kinds

export type FieldOf<Kind extends StoredKind> = (typeof recordKinds)[Kind]['fields'][number]
