import { type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react'
import { NoPreviewPlaceholder } from './NoPreviewPlaceholder'
import { PictureLoadContext } from './PictureLoadContext'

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

/**
 * A picture that fills its frame, fades in and reacts to the pointer over its card. The frame needs a `position`: what
 * lies over the picture while it loads would cover the whole page otherwise.
 */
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
  const { attempt, onFail: failTell } = useContext(PictureLoadContext)
  const [failed, setFailed] = useState({ attempt, count: 0 })
  const failedCount = failed.attempt === attempt ? failed.count : 0
  const url = urls[failedCount]
  const onError = () => {
    setFailed({ attempt, count: failedCount + 1 })
    failTell()
    if (failedCount + 1 === urls.length) onFail?.()
  }
  return url ? <Picture key={url} url={url} alt={alt} onError={onError} /> : placeholder
}

const FADE_MS = 300

/**
 * In a scrolling grid a cover has to stay for this long to be loaded: those that only fly by would hold up the rest.
 */
const FLY_BY_MS = 120

const isScrolling = (image: HTMLImageElement) => image.closest('[data-scrolling]') !== null

function Picture({ url, alt, onError }: { url: string; alt: string; onError: () => void }) {
  const ref = useRef<HTMLImageElement>(null)
  useLayoutEffect(() => {
    const image = ref.current!
    const load = () => {
      // Not as a property: React assigns `src` twice, and the browser then reads and draws the picture twice.
      image.src = url
      // From the cache, as when the player scrolls back.
      if (image.complete && image.naturalWidth > 0) loadedMark(image)
    }
    const timer = isScrolling(image) ? setTimeout(load, FLY_BY_MS) : void load()
    return () => {
      clearTimeout(timer)
      // The browser goes on loading pictures that are gone, and those that the player scrolled to would wait for them.
      image.removeAttribute('src')
    }
  }, [url])
  return (
    <>
      <img
        ref={ref}
        className="cover-picture"
        alt={alt}
        draggable={false}
        decoding="async"
        onLoad={({ currentTarget }) => pictureShow(currentTarget)}
        onError={onError}
      />
      <span className="cover-pulse" aria-hidden />
      <span className="cover-sheen" aria-hidden />
    </>
  )
}

// An attribute, not state: hundreds of covers load while the player scrolls, and none needs a new render for it.
const loadedMark = (image: HTMLImageElement) => image.setAttribute('data-loaded', '')

/**
 * A fade makes the picture a layer of its own, which is drawn three times. Dozens of them at once hold up a grid that is
 * being scrolled, and a computer without a graphics card: there the picture simply stands.
 */
function pictureShow(image: HTMLImageElement): void {
  const isNew = !image.hasAttribute('data-loaded')
  loadedMark(image)
  const isFading = isNew && !image.closest('[data-scrolling], [data-software-graphics]')
  if (isFading) image.animate([{ opacity: 0 }, { opacity: 1 }], FADE_MS)
}
