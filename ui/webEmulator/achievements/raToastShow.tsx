import { unlockToastShow } from '../../achievements/UnlockToast'
import { AchievementToastCard } from './AchievementToastCard'

export interface RaToastContent {
  title: string
  description: string
  /** 0 for a notice. */
  points: number
  /** Wins over the badge. */
  imageUrl?: string | null
  badgeName?: string | null
  hardcore: boolean
  /** In the place of the words for an unlock. */
  bannerLabel?: string
}

/** Shows a card at the top right, over the game. One with the same `id` is replaced. Returns the toast's identifier. */
export const raToastShow = (content: RaToastContent, options: { durationMs?: number; id?: string } = {}): string =>
  unlockToastShow((t) => <AchievementToastCard t={t} achievement={content} />, options)
