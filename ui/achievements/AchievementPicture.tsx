import './achievements.css'
import { Lock, Trophy } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import type { AchievementCatalogItem } from '../../common/records'
import { tierStyle } from './progressionDisplay'

interface AchievementPictureProps {
  entry: Pick<AchievementCatalogItem, 'iconUrl' | 'unlocked' | 'tier'>
  /** In pixels. */
  size?: number
}

/** A locked achievement shows a trophy instead of its picture. */
export function AchievementPicture({ entry: { iconUrl, unlocked, tier }, size }: AchievementPictureProps) {
  const url = iconUrl?.trim()
  const [failedUrl, setFailedUrl] = useState<string>()
  const ring = unlocked ? tierStyle(tier).iconRing : undefined
  return (
    <span
      className="achievement-picture"
      data-unlocked={unlocked || undefined}
      style={{ '--ring': ring, width: size } as CSSProperties}
    >
      {unlocked && url && url !== failedUrl ? (
        <img src={url} alt="" loading="lazy" draggable={false} onError={() => setFailedUrl(url)} />
      ) : (
        <Trophy strokeWidth={1.5} aria-hidden />
      )}
      {!unlocked && <Lock className="achievement-lock" aria-hidden />}
    </span>
  )
}
