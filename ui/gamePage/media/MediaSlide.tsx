import { type Ref, useEffect, useRef, useState } from 'react'
import type { GameAsset } from '../../../common/records'
import { MediaHls } from '../../game/media/MediaHls'
import { MediaImage } from '../../game/media/MediaImage'
import { MediaVideo } from '../../game/media/MediaVideo'
import { MediaYoutube } from '../../game/media/MediaYoutube'
import { slideKindOf } from '../../game/media/mediaSlides'
import {
  embedUrlWith,
  frameCommand,
  getYouTubeEmbedUrl,
  getYouTubeThumbnail,
  useLocalServerBase,
} from '../../game/media/videoSite'
import { getPrefetchedTrailerUrl } from '../../state/gameDetails/trailerPrefetch'

interface MediaSlideProps {
  asset: GameAsset
  /** Shown in place of a trailer that cannot be played here. */
  picture: GameAsset | undefined
  index: number
  /** The trailer may start by itself. */
  isAutoplay: boolean
  /** A game or a dialog has the player's attention, and the trailer waits. */
  isHeld: boolean
  /** 0 to 1; a trailer at 0 is muted. */
  volume: number
  videoRef: Ref<HTMLVideoElement>
}

/** One asset in the component that can show it. */
export function MediaSlide({ asset, picture, index, videoRef, ...playing }: MediaSlideProps) {
  // Read once: a prefetched copy that arrives later would start the trailer anew.
  const [prefetchedUrl] = useState(() => getPrefetchedTrailerUrl(asset.url))
  const { volume } = playing
  const player = { volume, muted: volume === 0, hidePlayPauseButton: true, blurBackdrop: true, ref: videoRef }
  switch (slideKindOf(asset)) {
    case 'file':
      return <MediaVideo asset={prefetchedUrl ? { ...asset, url: prefetchedUrl } : asset} {...player} />
    case 'stream':
      return <MediaHls asset={asset} {...player} />
    case 'videoSite':
      return <VideoSiteSlide asset={asset} picture={picture} index={index} {...playing} />
    case 'image':
      return <MediaImage asset={asset} index={index} blurBackdrop />
  }
}

/**
 * The embedded player ignores commands until it has loaded, and sends no event for that: volume commands are repeated.
 */
const REPEATS_MS = [0, 400, 1500]

function VideoSiteSlide({ asset, picture, index, isAutoplay, isHeld, volume }: Omit<MediaSlideProps, 'videoRef'>) {
  const serverBase = useLocalServerBase()
  const frameRef = useRef<HTMLIFrameElement>(null)
  const [loadCount, setLoadCount] = useState(0)
  // Set once, because another URL would reload the player. Later changes are sent as commands.
  const [start] = useState(() => isAutoplay && `autoplay=${isHeld ? 0 : 1}&mute=${volume === 0 ? 1 : 0}`)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a player that has just loaded knows no volume yet.
  useEffect(() => {
    const timers = REPEATS_MS.map((delay) =>
      setTimeout(() => {
        if (volume === 0) return frameCommand(frameRef.current, 'mute')
        frameCommand(frameRef.current, 'unMute')
        frameCommand(frameRef.current, 'setVolume', Math.round(volume * 100))
      }, delay),
    )
    return () => timers.forEach(clearTimeout)
  }, [volume, loadCount])
  const wasHeld = useRef(isHeld)
  useEffect(() => {
    if (isHeld) frameCommand(frameRef.current, 'pauseVideo')
    else if (wasHeld.current && isAutoplay) frameCommand(frameRef.current, 'playVideo')
    wasHeld.current = isHeld
  }, [isHeld, isAutoplay])

  if (serverBase === undefined) return null
  const thumbUrl = asset.urlThumb || getYouTubeThumbnail(asset.url)
  if (!serverBase) return <MediaImage asset={picture ?? { ...asset, url: thumbUrl ?? '' }} index={index} blurBackdrop />
  const embedUrl = getYouTubeEmbedUrl(asset.url, serverBase)
  return (
    <MediaYoutube
      ref={frameRef}
      asset={asset}
      embedUrl={start ? embedUrlWith(embedUrl, start) : embedUrl}
      backdropUrl={thumbUrl}
      onLoad={() => setLoadCount((count) => count + 1)}
    />
  )
}
