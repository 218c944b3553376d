import { type ComponentProps, type ReactNode, useContext, useState } from 'react'
import { PictureLoadContext } from './PictureLoadContext'

interface FallbackPictureProps extends Omit<ComponentProps<'img'>, 'src' | 'onError'> {
  url: string | null | undefined
  /** Stands there without a picture, and where it cannot be loaded. */
  children: ReactNode
}

/** A plain picture: a portrait, an icon, a thumbnail. Covers, which fade in, are a `CoverPicture`. */
export function FallbackPicture({ url, children, ...image }: FallbackPictureProps) {
  const { attempt, onFail } = useContext(PictureLoadContext)
  const [failed, setFailed] = useState<{ url: string; attempt: number }>()
  if (!url || (url === failed?.url && attempt === failed.attempt)) return children
  const onError = () => {
    setFailed({ url, attempt })
    onFail()
  }
  return <img key={url} src={url} alt="" draggable={false} {...image} onError={onError} />
}
