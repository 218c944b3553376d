import type Hls from 'hls.js'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLoadFailure } from '../../kit/covers/useLoadFailure'
import {
  FilmMissing,
  MediaFrame,
  type MediaVideoProps,
  POSTER_NONE,
  useVideoElement,
  videoPlay,
  videoToggle,
} from './MediaFrame'

/** Plays an HLS stream. */
export function MediaHls(props: MediaVideoProps) {
  const { asset, muted, volume, autoPlay = false, className = 'media-fitted', ref } = props
  const { held, refSet } = useVideoElement(ref, volume)
  const [isWaiting, setIsWaiting] = useState(false)
  const [isPaused, setIsPaused] = useState(true)
  const { url } = asset
  const [isFailed, onError] = useLoadFailure(url)
  const isAutoPlay = useEffectEvent(() => autoPlay)
  const fail = useEffectEvent(onError)

  useEffect(() => {
    setIsWaiting(false)
    setIsPaused(!isAutoPlay())
    if (!url || isFailed) return
    let isCurrent = true
    let engine: Hls | undefined
    const engineAttach = async () => {
      // hls.js has a third of a megabyte, so it is loaded only when a stream is played.
      const { default: HlsEngine } = await import('hls.js')
      const video = held.current
      if (!isCurrent || !video || !HlsEngine.isSupported()) return
      engine = new HlsEngine()
      engine.on(HlsEngine.Events.MANIFEST_PARSED, () => {
        if (isAutoPlay()) videoPlay(video)
      })
      engine.on(HlsEngine.Events.ERROR, (_, { fatal, details }) => {
        if (!fatal) return
        console.warn('[MediaHls] The stream ended with an error:', details)
        fail()
      })
      engine.loadSource(url)
      engine.attachMedia(video)
    }
    engineAttach().catch((error) => {
      console.warn('[MediaHls] Streams cannot be played:', error)
      if (isCurrent) fail()
    })
    return () => {
      isCurrent = false
      engine?.destroy()
    }
  }, [url, isFailed, held])

  if (isFailed) return <FilmMissing asset={asset} />
  return (
    <MediaFrame {...props} isWaiting={isWaiting} isPaused={isPaused} onToggle={() => videoToggle(held.current)}>
      <video
        ref={refSet}
        className={className}
        poster={asset.urlThumb || POSTER_NONE}
        preload="none"
        muted={muted}
        playsInline
        onWaiting={() => setIsWaiting(true)}
        onCanPlay={() => setIsWaiting(false)}
        onPlaying={() => {
          setIsWaiting(false)
          setIsPaused(false)
        }}
        onPause={() => setIsPaused(true)}
        onPlay={() => setIsPaused(false)}
      />
    </MediaFrame>
  )
}
