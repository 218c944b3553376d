import { type RaGridAchievement, raBadgeUrl, raUnlockTime } from '../state/achievements/raProgress'
import './achievements.css'

type AchievementBadgeProps = Pick<RaGridAchievement, 'badgeName' | 'dateEarned' | 'dateEarnedHardcore'>

/** The picture of an achievement: grey until it is earned, with a mark when that was in hardcore mode. */
export function AchievementBadge(achievement: AchievementBadgeProps) {
  const url = raBadgeUrl(achievement.badgeName)
  const isHardcore = Boolean(achievement.dateEarnedHardcore)
  return (
    <span
      className="achievement-badge"
      data-earned={raUnlockTime(achievement) !== null || undefined}
      data-hardcore={isHardcore || undefined}
    >
      {url && <img src={url} alt="" loading="lazy" draggable={false} />}
      {isHardcore && <span className="achievement-hardcore">HC</span>}
    </span>
  )
}
