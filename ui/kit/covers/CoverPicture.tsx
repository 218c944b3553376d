import { type ReactNode, type Ref, useState } from 'react'
import { NoPreviewPlaceholder } from './NoPreviewPlaceholder'

/** One address, or several to try one after the other. */
export type PictureSource = string | null | undefined | readonly string[]

interface CoverPictureProps {
  source: PictureSource
  alt?: string
  /** Stands there when no picture can be shown. */
  placeholder?: ReactNode
  /** No picture of the source could be loaded. */
  onFail?: () => void
}

/** A picture that fills its frame, fades in over a pulsing ground and reacts to the pointer over its card. */
export function CoverPicture({ source, ...picture }: CoverPictureProps) {
  const urls = (typeof source === 'string' ? [source] : (source ?? [])).filter(Boolean)
  // A new source starts from its first picture.
  return <FirstPicture key={urls.join('\n')} urls={urls} {...picture} />
}

function FirstPicture({
  urls,
  alt = '',
  placeholder = <NoPreviewPlaceholder />,
  onFail,
}: Omit<CoverPictureProps, 'source'> & { urls: readonly string[] }) {
  const [failedCount, setFailedCount] = useState(0)
  const url = urls[failedCount]
  if (!url) return placeholder
  return (
    <>
      <img
        key={url}
        ref={loadedMark}
        className="cover-picture"
        src={url}
        alt={alt}
        draggable={false}
        decoding="async"
        onLoad={({ currentTarget }) => currentTarget.setAttribute('data-loaded', '')}
        onError={() => {
          setFailedCount(failedCount + 1)
          if (failedCount + 1 === urls.length) onFail?.()
        }}
      />
      <span className="cover-sheen" aria-hidden />
    </>
  )
}

// The mark is an attribute, not state: hundreds of covers load while the player scrolls, and none needs a new render.
const loadedMark: Ref<HTMLImageElement> = (image) => {
  if (image?.complete && image.naturalWidth > 0) image.setAttribute('data-loaded', 'at-once')
}
