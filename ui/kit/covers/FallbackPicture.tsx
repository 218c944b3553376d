import { type ComponentProps, type ReactNode, useState } from 'react'

interface FallbackPictureProps extends Omit<ComponentProps<'img'>, 'src' | 'onError'> {
  url: string | null | undefined
  /** Stands there without a picture, and where it cannot be loaded. */
  children: ReactNode
}

/** A plain picture: a portrait, an icon, a thumbnail. Covers, which fade in, are a `CoverPicture`. */
export function FallbackPicture({ url, children, ...image }: FallbackPictureProps) {
  const [failedUrl, setFailedUrl] = useState<string>()
  if (!url || url === failedUrl) return children
  return <img key={url} src={url} alt="" draggable={false} {...image} onError={() => setFailedUrl(url)} />
}
