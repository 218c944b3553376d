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

/** Shifts the row so that the selected card stands in the middle; a short row stands at the right edge. */
export function mediaStripOffset(selectedIndex: number, count: number, width: number): number {
  const total = PITCH * count - GAP
  if (total <= width) return width - total
  return -Math.min(Math.max(0, PITCH * selectedIndex - (width - CARD_WIDTH) / 2), total - width)
}

interface GameMediaStripProps {
  systemCode: string | null | undefined
  media: readonly GameAsset[]
  /** -1 while none of them has the focus. */
  selectedIndex: number
  onSelect: (index: number) => void
  /** In pixels. */
  maxWidth: number
}

/** Trailers and pictures of the game, small and side by side. */
export function GameMediaStrip({ systemCode, media, selectedIndex, onSelect, maxWidth }: GameMediaStripProps) {
  const isWide = SYSTEM_CARD_LAYOUT[systemCode as keyof typeof SYSTEM_CARD_LAYOUT]?.aspectRatioScreen === 'aspect-16/9'
  const height = Math.round(CARD_WIDTH * (isWide ? 9 / 16 : 3 / 4))
  const offset = mediaStripOffset(Math.max(0, selectedIndex), media.length, maxWidth - 2 * MARGIN)
  return (
    <div className="bp-media" style={{ width: maxWidth, height: height + 2 * MARGIN, padding: MARGIN }}>
      <div className="bp-media-track" style={{ gap: GAP, transform: `translateX(${offset}px)` }}>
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
