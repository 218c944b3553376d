import type {
  AssetSourceType,
  AssetType,
  CollectionType,
  GameInputProfileType,
  GameReleaseType,
  RegionType,
  SystemCodeType,
  TagCategoryType,
} from '../enumerations'
import type { Id, Time, Url } from './basics'

// A game of the catalogue, whether or not the player has it.
export interface Game {
  id: Id
  title: string
  titleSort: string
  systemCode: SystemCodeType
  year: number | null
  // 0 to 10.
  rating: number | null
  description: string | null
  releaseType: GameReleaseType
  hasResearch: boolean
  hasRetroachievements: boolean
  inputProfile: GameInputProfileType | null
  // The game on RetroAchievements, and how it was linked.
  idRa: number | null
  matchRa: object | null
  idIgdb: string | null
  idLaunchBox: string | null
  idSteam: string | null
  rom?: { region: RegionType } | null
  versions?: { region: RegionType }[] | null
  assets: GameAsset[]
  // Those that the media strip shows.
  filteredAssets: GameAsset[]
  numVideoTrailers?: number | null
  numScreenshots?: number | null
  urlFrontCoverPortrait: Url | null
  urlFrontCover: Url | null
  urlFrontCoverBgPortrait: Url | null
  urlFrontCoverBg: Url | null
  urlScreenshot: Url | null
  urlTitle: Url | null
  urlLogo: Url | null
  urlHeader: Url | null
  urlBackground: Url | null
  urlHero: Url | null
  urlTrailer: Url | null
  urlBezelLeft: Url | null
  numDevelopers: number
  gameDevelopers: { developer: { name: string } }[]
  numPublishers: number
  gamePublishers: { publisher: { name: string } }[]
  gameComposers: { composer: { name: string } }[]
  tags: { id: Id; type: TagCategoryType; name: string }[]
  collections: { id: Id; type: CollectionType; name: string }[]
}

export interface GameAsset {
  id: Id
  gameId: Id
  pageId: Id | null
  gameTitle: string
  systemCode: SystemCodeType
  region: RegionType
  type: AssetType
  // The account that submitted it.
  userId: Id | null
  primary: boolean
  // False until somebody has reviewed it.
  enabled: boolean
  // For a trailer the address tells the player to use: "youtube" an embedded page, ".m3u8" a stream, else a file.
  url: Url
  urlThumb: Url | null
  label: string
  fileOrg: string
  width: number | null
  height: number | null
  ratio: number | null
  mime: string
  size: number
  fps: number | null
  bitrate: number | null
  duration: number | null
  sourceType: AssetSourceType
  // "library" marks artwork of PC libraries.
  sourceAssetType: string
  sourceUrl: Url | null
  createdAt: Time
}

export interface CatalogTitleRow {
  id: Id
  gameId: Id
  title: string
  titleCompare: string
  releaseType: GameReleaseType
  titleParent?: string | null
}

export interface CatalogDbRow {
  code: string
  gameId: Id
  title: string
  parentCode?: string | null
}

export interface CatalogMameRow {
  code: string
  id: Id
  gameId: Id
  title: string
}

export interface CatalogPcRow {
  gameId: Id
  title: string
  titleCompare: string
  steamAppId?: string | null
}

// Candidates for a typed title, not ranked yet: the matching job ranks them.
export interface MatchCatalogs {
  queryAdjusted?: string | null
  // One row for each title or other name of a game.
  vantorRows: { gameId: Id; canonicalTitle: string; matchLabel: string; titleCompare: string; year?: number | null }[]
  igdbRows: MatchOutsideRow[]
  launchBoxRows: MatchOutsideRow[]
  steamRows: MatchOutsideRow[]
}

export interface MatchOutsideRow {
  id: string
  title: string
  titleCompare: string
  releaseYear?: number | null
  linkedGameId?: Id | null
  systemCode?: SystemCodeType | null
  steamAppId?: string | null
}

// Candidates that the service has ranked, best first.
export interface MatchResults {
  results: { matches: MatchCandidate[] }[]
}

export interface MatchCandidate {
  targetId: string
  targetTitle: string
  // Percent.
  score: number
  targetData: { releaseYear?: number | null; numAchievements?: number | null; points?: number | null }
}
