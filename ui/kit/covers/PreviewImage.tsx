import type { ReactNode } from 'react'

interface PreviewImageProps {
  /** A moving picture, which goes before the thumbnail. */
  urlVideoPreview?: string | null
  urlThumb?: string | null
  className?: string
  /** Shown where there is neither a moving picture nor a thumbnail. */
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
  return url ? <img key={url} src={url} alt="" decoding="async" className={`object-cover ${className}`} /> : fallback
}
