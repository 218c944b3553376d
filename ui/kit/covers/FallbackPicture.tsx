import type { ComponentProps, ReactNode } from 'react'
import { useLoadFailure } from './useLoadFailure'

interface FallbackPictureProps extends Omit<ComponentProps<'img'>, 'src' | 'onError'> {
  url: string | null | undefined
  /** Stands there without a picture, and where it cannot be loaded. */
  children: ReactNode
}

/** A plain picture: a portrait, an icon, a thumbnail. Covers, which fade in, are a `CoverPicture`. */
export function FallbackPicture({ url, children, ...image }: FallbackPictureProps) {
  const [isFailed, onError] = useLoadFailure(url)
  if (!url || isFailed) return children
  return <img key={url} src={url} alt="" draggable={false} {...image} onError={onError} />
}
