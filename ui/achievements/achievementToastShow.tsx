/*
 * Turns an achievement into an unlock card and hands it to the toast helper. Unless the caller
 * names an id, it is built from the achievement's id, so showing the same achievement again
 * replaces its card and does not stack a second one.
 */
import type { Toast } from 'react-hot-toast'
import type { AchievementCatalogItem, AchievementUnlock } from '../../common/records'
import { formatNumber } from '../kit/format/formatters'
import { achievementCategoryLabel, achievementDisplayText, tierStyle } from './progressionDisplay'
import { TierPill } from './TierPill'
import { UnlockToast, unlockToastShow } from './UnlockToast'

interface AchievementToastProps {
  t: Pick<Toast, 'id' | 'visible'>
  achievement: AchievementUnlock
}

/**
 * Maps an achievement's fields to the general card. A bannerLabel that is null or undefined gives
 * way to the standard banner, but an empty one is kept.
 */
export const AchievementToast = ({ t, achievement }: AchievementToastProps) => (
  <UnlockToast
    t={t}
    image={achievement.iconUrl}
    ringColor={tierStyle(achievement.tier).iconRing}
    banner={achievement.bannerLabel ?? 'Vantor Achievement Unlocked!'}
    worth={`+${formatNumber(achievement.points)} XP`}
    labels={
      <>
        <TierPill tier={achievement.tier} />
        {achievementCategoryLabel(achievement.category)}
      </>
    }
    title={achievement.title}
    description={achievement.description}
  />
)

/** Tells of one of the program's own achievements. Returns the toast's identifier. */
export function achievementToastShow(
  achievement: AchievementUnlock | AchievementCatalogItem,
  { durationMs, id = `vantor-achievement-${achievement.id}` }: { durationMs?: number; id?: string } = {},
): string {
  // Only catalogue entries carry the unlocked field, which tells the two types apart. Their title
  // and description are replaced by the display texts in a copy, while an unlock is shown with its
  // own texts.
  const shown = 'unlocked' in achievement ? { ...achievement, ...achievementDisplayText(achievement) } : achievement
  return unlockToastShow((t) => <AchievementToast t={t} achievement={shown} />, { durationMs, id })
}
