// What is stored of RetroAchievements, generated pictures and tracker maps. recordKinds.ts takes these kinds over.
import type { SystemCodeType } from '../../common/enumerations'
import type { DynamicBezelMap } from '../../common/records'

export interface StoredRaAchievement {
  id: number
  title: string
  description: string
  points: number
  badgeName: string
  /** Earned by finishing the game. */
  isEnding?: boolean
  /** When a core gives it. Without one, no moment of the game does. */
  definition?: string
}

export interface StoredRaLeaderboard {
  id: number
  title: string
  definition: string
  isLowerBetter: boolean
}

export interface StoredRaGame {
  /** The number as text. */
  id: string
  raGameId: number
  title: string
  systemCode: SystemCodeType
  /** The game of our own catalogue, once somebody has linked the two. */
  gameId: string | null
  /** Of the game files that belong to it. */
  hashes: string[]
  achievements: StoredRaAchievement[]
  leaderboards?: StoredRaLeaderboard[]
  /** The achievements are known only after they were asked for explicitly. */
  isPending: boolean
}

export interface RaUnlock {
  earnedAt: string | null
  earnedAtHardcore: string | null
}

export interface StoredRaEventEntry {
  achievementId: number
  raGameId: number
  title: string
  description: string
  points: number
  /** A fixed time, or the end of the day or week in which somebody asks. */
  expiresAt: string | 'DAY' | 'WEEK' | null
}

export interface StoredRaPage {
  id: string
  /** On the site of RetroAchievements. */
  path: string
  title: string
  type: 'PLAYJAM' | 'EVENT'
  isStale: boolean
  /** The event that the page fills; null for the hub. */
  eventId: string | null
  /** The games of the hub. */
  raGameIds: number[]
}

export interface StoredTrackerMap extends Omit<DynamicBezelMap, 'sourceImageUrl'> {
  gameId: string
  /** Null: the whole game. */
  regionKey: string | null
  /** Recorded while playing, and not reviewed yet. */
  isDraft: boolean
  label: string
  /** An uploaded picture; null: drawn from the cells. */
  sourceImage: string | null
}

export interface CurationRecords {
  raGame: StoredRaGame
  /** What one RetroAchievements user has earned in one game, by achievement id. */
  raProgress: { id: string; raUsername: string; raGameId: number; unlocks: Record<string, RaUnlock> }
  raEvent: { id: string; title: string | null; kind: string; entries: StoredRaEventEntry[] }
  raPage: StoredRaPage
  aiJob: {
    id: string
    accountId: string
    gameId: string
    startedAt: number
    status: 'RUNNING' | 'COMPLETED' | 'FAILED'
    result: string
    errorMessage: string | null
  }
  trackerMap: StoredTrackerMap
}

export const curationKinds = {
  raGame: { fields: ['gameId', 'systemCode'], indexes: [['gameId']] },
  raProgress: { fields: ['raUsername', 'raGameId'], indexes: [['raUsername']] },
  raEvent: { fields: [], indexes: [] },
  raPage: { fields: ['type'], indexes: [] },
  aiJob: { fields: ['accountId', 'status'], indexes: [['accountId']] },
  trackerMap: { fields: ['gameId', 'regionKey', 'isDraft'], indexes: [['gameId']] },
} as const
