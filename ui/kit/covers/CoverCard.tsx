import type { MouseEventHandler, ReactNode } from 'react'
import { aspectRatioCss } from './aspectRatioCss'
import { CoverPicture, type PictureSource } from './CoverPicture'

export interface CoverCardProps {
  picture: PictureSource
  /** Its name for those who cannot see it, and the line below the picture unless `caption` or `over` is given. */
  title: string
  /** A quiet line below the title. */
  subtitle?: ReactNode
  /** In pixels. Without it the card fills its place. */
  width?: number
  /** Of the picture: "aspect-5/7". */
  aspectRatio?: string
  onOpen: () => void
  /** Controls over the picture, such as IconButton with `look="cover"`: a press on them does not open the card. */
  overlay?: ReactNode
  /** In the lower right corner of the picture. */
  badge?: ReactNode
  /** Draws the card's shape while its data is on the way. */
  isLoading?: boolean
  /** Texts or a logo over the lower edge of the picture. */
  over?: ReactNode
  /** In place of title and subtitle below the picture. */
  caption?: ReactNode
  /** Where there is no picture. */
  placeholder?: ReactNode
  onPictureFail?: () => void
  onContextMenu?: MouseEventHandler
  /** Marks the card as the one that the gamepad stands on, in screens that keep their own place. */
  isHighlighted?: boolean
  className?: string
}

/** Everything that has a cover: a game, a collection, a system. They differ by their data only. */
export function CoverCard({
  picture,
  title,
  subtitle,
  width,
  aspectRatio = 'aspect-5/7',
  onOpen,
  overlay,
  badge,
  isLoading = false,
  over,
  caption,
  placeholder,
  onPictureFail,
  onContextMenu,
  isHighlighted = false,
  className = '',
}: CoverCardProps) {
  const hasLines = !caption && !over
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu has a button of its own in the overlay.
    <div
      className={`cover-card ${className}`}
      style={{ width, '--cover-aspect': aspectRatioCss(aspectRatio) } as React.CSSProperties}
      data-loading={isLoading || undefined}
      data-highlighted={isHighlighted || undefined}
      onContextMenu={onContextMenu}
    >
      <button
        type="button"
        className="cover-card-open"
        aria-label={isLoading ? 'Loading' : title}
        aria-busy={isLoading || undefined}
        onClick={isLoading ? undefined : onOpen}
      >
        <span className="cover-frame">
          {!isLoading && <CoverPicture source={picture} placeholder={placeholder} onFail={onPictureFail} />}
          {over && !isLoading && <span className="cover-over">{over}</span>}
        </span>
        {hasLines && <span className="cover-title">{!isLoading && title}</span>}
      </button>
      {/* These lines stand outside of the button, so that the title alone is its accessible name. */}
      {(caption || (hasLines && subtitle)) && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the button above does the same for keys.
        // biome-ignore lint/a11y/useKeyWithClickEvents: the button above does the same for keys.
        <div className="cover-lines" onClick={isLoading ? undefined : onOpen}>
          {caption ?? <span className="cover-subtitle">{subtitle}</span>}
        </div>
      )}
      {!isLoading && (overlay || badge) && (
        <div className="cover-overlay">
          {overlay}
          {badge && <div className="cover-badge">{badge}</div>}
        </div>
      )}
    </div>
  )
}
