import type { ReactNode } from 'react'
import { FallbackPicture } from './FallbackPicture'

interface PreviewImageProps {
  /** A moving picture, which goes before the thumbnail. */
  urlVideoPreview?: string | null
  urlThumb?: string | null
  className?: string
  /** Shown where there is neither a moving picture nor a thumbnail, or it cannot be loaded. */
  fallback?: ReactNode
  /** False leaves the moving picture out. */
  playVideo?: boolean
}

/** The small picture of a track or a station. */
export function PreviewImage({
  urlVideoPreview,
  urlThumb,
  className = '',
  fallback = null,
  playVideo = true,
}: PreviewImageProps) {
  const url = (playVideo && urlVideoPreview?.trim()) || urlThumb?.trim()
  return (
    <FallbackPicture url={url} decoding="async" className={`object-cover ${className}`}>
      {fallback}
    </FallbackPicture>
  )
}
