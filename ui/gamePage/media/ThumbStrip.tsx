/*
 * Renders a strip of picture buttons, one per asset, and reports a click by its index; the parent
 * owns which index is current. When that index changes, a layout effect measures the matching
 * button against the visible part of the strip and scrolls if some of it is cut off. The effect
 * finds the button by its position among the children, so the strip must hold one child per asset,
 * in the order of the array.
 */
import { Play } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { AssetType } from '../../../common/enumerations'
import type { GameAsset } from '../../../common/records'
import { assetName } from '../../game/media/assetName'
import { slideThumbUrl } from '../../game/media/mediaSlides'
import { scrollBehaviorGet } from '../../kit/isMotionReduced'

interface ThumbStripProps {
  assets: readonly GameAsset[]
  currentIndex: number
  /** In pixels. */
  thumbnailHeight: number
  thumbnailGap: number
  onThumbnailClick: (index: number) => void
  className?: string
}

/** One small picture for each slide. The strip follows the slide that is shown. */
export function ThumbStrip({
  assets,
  currentIndex,
  thumbnailHeight,
  thumbnailGap,
  onThumbnailClick,
  className = '',
}: ThumbStripProps) {
  const ref = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const strip = ref.current
    const thumb = strip?.children[currentIndex]
    // An empty list or an index past the end gives no child, and the strip then stays where it is.
    if (!strip || !(thumb instanceof HTMLElement)) return
    const isInside =
      thumb.offsetLeft >= strip.scrollLeft &&
      thumb.offsetLeft + thumb.offsetWidth <= strip.scrollLeft + strip.clientWidth
    // Centres the thumbnail: at offset 900 and 100 wide in a strip 500 wide, left is 900 + (100 -
    // 500) / 2 = 700. Near the start the result can be negative, which the browser limits to 0.
    const left = thumb.offsetLeft + (thumb.offsetWidth - strip.clientWidth) / 2
    if (!isInside) strip.scrollTo({ left, behavior: scrollBehaviorGet() })
  }, [currentIndex])
  return (
    <div ref={ref} className={`media-strip ${className}`} style={{ gap: thumbnailGap }}>
      {assets.map((asset, index) => {
        const isVideo = asset.type === AssetType.VIDEO_TRAILER
        const url = slideThumbUrl(asset)
        return (
          <button
            key={asset.id}
            type="button"
            className="media-thumb"
            style={{ height: thumbnailHeight }}
            aria-label={`View ${assetName(asset, index)}`}
            aria-current={index === currentIndex || undefined}
            onClick={() => onThumbnailClick(index)}
          >
            {url && <img src={url} alt="" draggable={false} />}
            {isVideo && (
              <span className="media-thumb-play">
                <Play size={22} className="fill-current" aria-hidden />
              </span>
            )}
          </button>
        )
      })}
    </div>
  )
}
