/*
 * Turns the content of a RetroAchievements toast into the props of the general UnlockToast, with a
 * mark and ring of its own for hardcore mode.
 */
import type { Toast } from 'react-hot-toast'
import { countText } from '../../../common/countText'
import { UnlockToast } from '../../achievements/UnlockToast'
import { raBadgeUrl } from '../../state/achievements/raProgress'
import type { RaToastContent } from './raToastShow'

interface AchievementToastCardProps {
  t: Pick<Toast, 'id' | 'visible'>
  achievement: RaToastContent
}

/** Tells of an unlock at RetroAchievements, or of the mode in which the game is played for them. */
export function AchievementToastCard({ t, achievement }: AchievementToastCardProps) {
  // A given bannerLabel wins over both unlock texts, so a toast that is no unlock can say what it
  // is. Without points no worth is shown, and an empty title gets a substitute.
  const { title, description, points, imageUrl, badgeName, hardcore, bannerLabel } = achievement
  return (
    <UnlockToast
      t={t}
      image={imageUrl ?? raBadgeUrl(badgeName)}
      ringColor={hardcore ? '#f59e0b' : undefined}
      mark={
        hardcore && (
          <span className="achievement-hardcore" title="Earned in hardcore mode">
            HC
          </span>
        )
      }
      banner={bannerLabel ?? (hardcore ? 'Hardcore Unlocked!' : 'Achievement Unlocked!')}
      worth={points > 0 ? `+${countText(points, 'pt')}` : undefined}
      title={title || 'Untitled achievement'}
      description={description}
    />
  )
}
