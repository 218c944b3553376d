/*
 * Describes achievements, levels, the XP ranking and the profile page as records. Level is the
 * common base: the progression adds totals to it, a ranking entry adds a rank and a player.
 * UserProfile gathers these with library, music and challenge data. All of it is types only, so
 * nothing is checked when a record arrives.
 */
import type { SystemCodeType, UserType } from '../enumerations'
import type { Id, Time, Url } from './basics'
import type { CollectionGame, UserCollection, UserGame } from './library'
import type { Playlist } from './music'

export type AchievementCategory = 'EMULATION' | 'LIBRARY' | 'MUSIC' | 'COMMUNITY' | 'SOCIAL' | 'META'
export type AchievementTier = 'BRONZE' | 'SILVER' | 'GOLD' | 'PLATINUM'

export interface AchievementCatalogItem {
  id: Id
  code: string
  category: AchievementCategory
  title: string
  description: string
  tier: AchievementTier
  points: number
  iconUrl: Url | null
  isHidden: boolean
  sortOrder: number
  /**
   * The type does not tie this to `unlockedAt`, which can be null either way; test for null before
   * formatting the time.
   */
  unlocked: boolean
  unlockedAt: Time | null
  progressValue: number
  progressMax: number
  // Conditions of the achievements of a campaign.
  params?: { groupSlug?: string | null; minStars?: number | null; requireRainbow?: boolean | null } | null
}

export interface AchievementUnlock {
  // The id of the catalogue item.
  id: Id
  title: string
  description: string
  tier: AchievementTier
  points: number
  iconUrl: Url | null
  category: AchievementCategory
  bannerLabel?: string | null
}

export interface Level {
  level: number
  levelName: string
  /**
   * Any text, unlike the `tier` of an achievement, so a switch over the four AchievementTier
   * values does not cover it.
   */
  levelTier: string
  levelIconUrl: Url | null
  xpTotal: number
  xpLevelMin: number
  // Null at the highest level.
  xpToNextLevel: number | null
}

export interface AchievementProgression extends Level {
  xpTotal7d: number
  xpTotal30d: number
  achievementsCount: number
  achievementsCountVantor: number
  achievementsCountRa: number
}

/**
 * Carries two amounts: the inherited `xpTotal` and `xp`. They can differ, so a list that shows
 * `xpTotal` may seem to be out of order beside `rank`.
 */
export interface XpLeaderboardEntry extends Level {
  rank: number
  userId: Id
  userName: string
  userThumb: Url | null
  // Of the period that was asked for.
  xp: number
  achievementsCount: number
}

export interface UserProfile {
  user: {
    id: Id
    name: string
    thumb: Url | null
    banner: Url | null
    type: UserType
    createdAt: Time
    country: string
    tagline: string | null
    raUsername: string | null
  }
  progression: AchievementProgression
  rank: number | null
  lastActiveAt: Time
  library: {
    gamesPlayed: number
    minutesPlayed: number
    /**
     * Use this for the number of favorites: the list in `favorites` below may hold just a part of
     * them, so its length can be smaller.
     */
    favoritesCount: number
    recentlyPlayedCount?: number | null
    favoritesBySystem?: { systemCode: SystemCodeType; gameCount: number }[] | null
  }
  // The first page of each; the others are asked for separately.
  recentlyPlayed: UserGame[]
  favorites: { collectionGames: CollectionGame[] }
  latestCollection?: UserCollection | null
  collections: UserCollection[]
  playlists: Playlist[]
  vantorUnlocks: AchievementCatalogItem[]
  /**
   * Mixes both sources in one list, and its members have names of their own: `achievementTitle`
   * here is `title` in a catalogue item. An entry therefore cannot be passed on as an
   * AchievementCatalogItem, and `gameTitle` can be null.
   */
  recentAchievements: {
    id: Id
    achievementTitle: string
    achievementDescription: string
    iconUrl: Url | null
    earnedAt: Time
    source: 'RETRO_ACHIEVEMENTS' | 'VANTOR'
    gameTitle: string | null
  }[]
  challenges: {
    attemptCount: number
    personalBestCount: number
    rainbowCount: number
    recentPersonalBests: {
      id: Id
      thumb: Url | null
      challengeTitle: string
      gameTitle: string
      isRainbow: boolean
      stars: number
      createdAt: Time
    }[]
  }
}
