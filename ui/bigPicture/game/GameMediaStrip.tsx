import { Play } from 'lucide-react'
import { AssetType } from '../../../common/enumerations'
import type { GameAsset } from '../../../common/records'
import { slideThumbUrl } from '../../game/media/mediaSlides'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { SYSTEM_CARD_LAYOUT } from '../../state/systems/cardLayouts'

const CARD_WIDTH = 116
const GAP = 12
const PITCH = CARD_WIDTH + GAP
/** Around the cards, for the mark of the selected one. */
const MARGIN = 5

/**
 * Shifts the row so that the selected card stands in the middle, but leaves no room at its ends; a short row stands at the
 * right edge. 100cqw is the width of the strip.
 */
const trackShift = (selectedIndex: number, count: number): string =>
  `translateX(clamp(100cqw - ${PITCH * count - GAP}px, 50cqw - ${PITCH * selectedIndex + CARD_WIDTH / 2}px, 0px))`

interface GameMediaStripProps {
  systemCode: string | null | undefined
  media: readonly GameAsset[]
  /** Below 0 while none of them has the focus. */
  selectedIndex: number
  onSelect: (index: number) => void
}

/** Trailers and pictures of the game, small and side by side. */
export function GameMediaStrip({ systemCode, media, selectedIndex, onSelect }: GameMediaStripProps) {
  const isWide = SYSTEM_CARD_LAYOUT[systemCode as keyof typeof SYSTEM_CARD_LAYOUT]?.aspectRatioScreen === 'aspect-16/9'
  const height = Math.round(CARD_WIDTH * (isWide ? 9 / 16 : 3 / 4))
  return (
    <div className="bp-media" style={{ height: height + 2 * MARGIN, padding: MARGIN }}>
      <div
        className="bp-media-track"
        style={{ gap: GAP, transform: trackShift(Math.max(0, selectedIndex), media.length) }}
      >
        {media.map((asset, index) => (
          <button
            key={asset.id}
            type="button"
            tabIndex={-1}
            aria-label={`${asset.type} ${index + 1}`}
            className="bp-media-card"
            data-highlighted={index === selectedIndex || undefined}
            style={{ width: CARD_WIDTH, height }}
            onClick={() => onSelect(index)}
          >
            <CoverPicture source={slideThumbUrl(asset)} />
            {asset.type === AssetType.VIDEO_TRAILER && (
              <span className="kit-disc bp-media-play">
                <Play size={16} className="fill-current" aria-hidden />
              </span>
            )}
          </button>
        ))}
      </div>
    </div>
  )
}
