import type { OsType, UserType } from '../enumerations'
import type { AppSettings } from './appSettings'
import type { Id, Url } from './basics'

export interface Profile {
  id: Id
  name: string
  email: string
  tagline: string | null
  thumb: Url | null
  type: UserType
  // A feature is on only when its member is exactly true.
  betaFeatures: BetaFeatures | null
  // Missing means true. False hides adult games in every list.
  nsfwEnabled?: boolean | null
  discordId: string | null
}

export interface BetaFeatures {
  challenge_author?: boolean | null
  campaign_rewards_preview?: boolean | null
  library_front_cover_ai?: boolean | null
}

export interface UpdatePolicy {
  forceUpdate: boolean
  updateMessage: string
  currentVersion: string
  requiredVersion: string
}

export interface DeviceCode {
  deviceCode: string
  userCode: string
  verificationUri: string
  verificationUriComplete: string
  // Seconds between two polls.
  interval: number
}

// The program as it is installed on one computer.
export interface AppRecord {
  id: Id
  computerName: string
  os: OsType
  version: string
  pathInstall: string
  ip: string | null
  webShareEnabled?: boolean | null
  reachable?: boolean | null
  port?: number | null
  settings: { appSettings: Partial<AppSettings>; gamesMenuStates: object }
  // Reported once after the version has changed: the player is shown the release notes.
  isNew: boolean
}

export interface BannerAsset {
  id: Id
  url: Url
  urlThumb?: Url | null
  gameTitle: string
  width: number
  height: number
}
