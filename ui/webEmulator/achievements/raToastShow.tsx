import { unlockToastShow } from '../../achievements/UnlockToast'
import { AchievementToastCard } from './AchievementToastCard'

export interface RaToastContent {
  title: string
  description: string
  /** Of the achievement; 0 for a notice about the mode. */
  points: number
  /** Shown instead of the badge. */
  imageUrl?: string | null
  badgeName?: string | null
  hardcore: boolean
  /** Replaces "Achievement Unlocked!". */
  bannerLabel?: string
}

/** Shows a card at the top right, over the game. One with the same `id` is replaced. Returns the toast's identifier. */
export const raToastShow = (content: RaToastContent, options: { durationMs?: number; id?: string } = {}): string =>
  unlockToastShow((t) => <AchievementToastCard t={t} achievement={content} />, options)
