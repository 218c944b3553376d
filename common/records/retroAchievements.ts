/*
 * Describes what is exchanged about RetroAchievements: a game's achievements, the player's
 * progress in them, completed games, and the events and hubs that list games. Games carry two
 * kinds of id, a numeric one such as raGameId and an Id such as appGameId, which can be null.
 * Progress is counted twice, in general and for hardcore.
 */
import type { SystemCodeType } from '../enumerations'
import type { Id, Time, Url } from './basics'

export interface RaLookup {
  raGameId?: number | null
  // True: the service knows more once the hydrate call has run.
  pendingHydration: boolean
  raGame: { raGameId: number; gameId: Id | null; title: string; imageIcon: string; ramMap?: object | null } | null
  achievements: { raAchievementId: number; title: string; description: string; points: number; badgeName: string }[]
}

/**
 * Object keys are strings, so a numeric raAchievementId of 123 finds the entry "123" in unlocks. A
 * lookup yields undefined for an achievement that has no entry.
 */
export interface RaUserGameProgress {
  numAchievements: number
  numAwardedToUser: number
  numAwardedToUserHardcore: number
  // By achievement id.
  unlocks: Record<string, { earnedAt: Time | null; earnedAtHardcore: Time | null }>
}

export interface RaAchievementGrid {
  numAchievements: number
  numAwardedToUser: number
  numAwardedToUserHardcore: number
  achievements: {
    id: number
    title: string
    description: string
    points: number
    badgeName: string
    dateEarned: Time | null
    dateEarnedHardcore: Time | null
  }[]
}

export interface RaCompletionEntry {
  /**
   * A plain number, unlike the gameId of raGame, which is an Id.
   */
  gameId: number
  title: string
  imageIcon: string
  consoleName: string
  numAwarded: number
  numAwardedHardcore: number
  /**
   * Can be missing, null or 0, so check it before dividing: 12 awarded of 48 makes 25 percent.
   */
  maxPossible?: number | null
  pointsEarned: number
  highestAwardKind: 'mastered' | 'completed' | 'beaten-hardcore' | 'beaten-softcore' | null
  mostRecentAwardedDate: Time | null
}

export interface RaActiveEvents {
  groups: RaEventGroup[]
  hasRaCredentials: boolean
}

export interface RaEventGroup {
  // Begins with the kind of event: "vantor-daily-", "vantor-weekly-", "aotw-", "roulette-" or another.
  slug: string
  title?: string | null
  kind: string
  achievements: RaEventAchievement[]
}

export interface RaEventAchievement {
  entryId: Id
  raSourceAchievementId: number
  raGameId: number
  appGameId: Id | null
  title?: string | null
  description: string
  points: number
  gameTitle: string
  systemCode: SystemCodeType
  coverImageUrl: Url | null
  unlocked: boolean
  inLibrary: boolean
  userFileCount: number
  expiresAt?: Time | null
  eventBadgeUnlockedUrl: Url | null
  eventBadgeLockedUrl: Url | null
}

export interface PlayJamHub {
  games: PlayJamHubGame[]
  summary: { hubGameCount: number; inLibraryCount: number }
  hub: { isStale: boolean }
  hasRaCredentials: boolean
}

export interface PlayJamHubGame {
  raGameId: number
  /**
   * raGameId is set even when this is null.
   */
  appGameId: Id | null
  systemCode: SystemCodeType
  title: string
  coverImageUrl: Url | null
  imageIconUrl: Url | null
  numAwarded: number
  maxPossible: number
  inLibrary: boolean
  userFileCount: number
}

export interface RaImportPage {
  key: string
  url: string
  title: string
  type: 'PLAYJAM' | 'EVENT'
  itemCount: number
  isStale: boolean
}
