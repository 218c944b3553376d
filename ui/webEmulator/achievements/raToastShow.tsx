import toast from 'react-hot-toast'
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

const DURATION_MS = 6000

/** Shows a card at the top right, over the game. One with the same `id` is replaced. Answers the toast's identifier. */
export const raToastShow = (
  content: RaToastContent,
  { durationMs = DURATION_MS, id }: { durationMs?: number; id?: string } = {},
): string =>
  toast.custom((handle) => <AchievementToastCard t={handle} achievement={content} />, {
    id,
    duration: durationMs,
    position: 'top-right',
    // Long enough for the card to leave.
    removeDelay: 300,
  })
