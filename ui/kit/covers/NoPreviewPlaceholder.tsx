import type { CSSProperties } from 'react'
import { aspectRatioCss } from './aspectRatioCss'

interface NoPreviewPlaceholderProps {
  aspectRatio?: string
  width?: CSSProperties['width']
  height?: CSSProperties['height']
}

/** Where a game has no picture. It comes late, so that it does not flash while one may still be on its way. */
export function NoPreviewPlaceholder({ aspectRatio, width = '100%', height = '100%' }: NoPreviewPlaceholderProps) {
  return (
    <span
      className="cover-none"
      style={{ width, height, aspectRatio: aspectRatio ? aspectRatioCss(aspectRatio) : undefined }}
    >
      No preview
    </span>
  )
}
