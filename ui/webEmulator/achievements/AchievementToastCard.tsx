import '../../achievements/achievements.css'
import './achievements.css'
import { Trophy } from 'lucide-react'
import toast, { type Toast } from 'react-hot-toast'
import { formatNumber } from '../../kit/format/formatters'
import { raBadgeUrl } from '../../state/achievements/raProgress'
import type { RaToastContent } from './raToastShow'

interface AchievementToastCardProps {
  t: Pick<Toast, 'id' | 'visible'>
  achievement: RaToastContent
}

/** Tells of an achievement that has just fallen, or of the mode that the game is played in. A press puts it away. */
export function AchievementToastCard({ t, achievement }: AchievementToastCardProps) {
  const { title, description, points, imageUrl, badgeName, hardcore, bannerLabel } = achievement
  const image = imageUrl ?? raBadgeUrl(badgeName)
  return (
    <button
      type="button"
      className="ra-toast"
      data-hardcore={hardcore || undefined}
      data-leaving={!t.visible || undefined}
      // The game keeps the keys.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => toast.dismiss(t.id)}
    >
      <span className="ra-toast-badge">
        {image ? <img src={image} alt="" draggable={false} /> : <Trophy size={26} strokeWidth={1.5} aria-hidden />}
        {hardcore && (
          <span className="achievement-hardcore" title="Earned in hardcore mode">
            HC
          </span>
        )}
      </span>
      <span className="min-w-0 flex-1">
        <span className="ra-toast-banner">
          {bannerLabel ?? (hardcore ? 'Hardcore Unlocked!' : 'Achievement Unlocked!')}
          {points > 0 && <span className="ra-toast-points">+{formatNumber(points)} pts</span>}
        </span>
        <span className="ra-toast-title">{title || 'Untitled achievement'}</span>
        {description && <span className="line-clamp-2">{description}</span>}
      </span>
    </button>
  )
}
