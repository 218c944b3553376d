/*
 * Draws an achievement's icon in a span of the given width. The unlocked flag decides three things
 * together: which address goes to the picture, whether the tier colours the ring, and whether a
 * lock lies on top.
 */
import './achievements.css'
import { Lock, Trophy } from 'lucide-react'
import type { CSSProperties } from 'react'
import type { AchievementCatalogItem } from '../../common/records'
import { FallbackPicture } from '../kit/covers/FallbackPicture'
import { tierStyle } from './progressionDisplay'

interface AchievementPictureProps {
  entry: Pick<AchievementCatalogItem, 'iconUrl' | 'unlocked' | 'tier'>
  /** In pixels. */
  size?: number
}

/** A locked achievement shows a trophy instead of its picture. */
export function AchievementPicture({ entry: { iconUrl, unlocked, tier }, size }: AchievementPictureProps) {
  // React leaves out a style entry that is undefined, so a locked picture sets no --ring of its
  // own.
  const ring = unlocked ? tierStyle(tier).iconRing : undefined
  return (
    <span
      className="achievement-picture"
      data-unlocked={unlocked || undefined}
      style={{ '--ring': ring, width: size } as CSSProperties}
    >
      <FallbackPicture url={unlocked ? iconUrl?.trim() : null} loading="lazy">
        <Trophy strokeWidth={1.5} aria-hidden />
      </FallbackPicture>
      {!unlocked && <Lock className="achievement-lock" aria-hidden />}
    </span>
  )
}
