import { useCallback, useEffect, useRef, useState } from 'react'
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

const SPINNER_DELAY_MS = 200
/** Many trailers begin with a black picture. */
const START_SECONDS = 0.5
const START_LEAST_DURATION = 1.5

/** Plays a video file. */
export function MediaVideo(props: MediaVideoProps) {
  const { asset, muted, volume, autoPlay = false, className = 'media-fitted', ref } = props
  const { held, refSet } = useVideoElement(ref, volume)
  const [isWaiting, setIsWaiting] = useState(false)
  const [isPaused, setIsPaused] = useState(true)
  const [isFailed, onError] = useLoadFailure(asset.url)
  const spinnerTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** What has happened to the current video, by its URL. */
  const progress = useRef({ hasSkipped: false, hasPlayed: false })

  const waitEnd = useCallback(() => {
    clearTimeout(spinnerTimer.current)
    spinnerTimer.current = undefined
    setIsWaiting(false)
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another address is another film, and one that had failed begins anew.
  useEffect(() => {
    setIsPaused(!autoPlay)
    progress.current = { hasSkipped: false, hasPlayed: false }
    if (autoPlay) videoPlay(held.current)
    return waitEnd
  }, [asset.url, isFailed, autoPlay, waitEnd, held])

  const onWaiting = () => {
    if (progress.current.hasPlayed || spinnerTimer.current) return
    spinnerTimer.current = setTimeout(() => setIsWaiting(!progress.current.hasPlayed), SPINNER_DELAY_MS)
  }

  if (isFailed) return <FilmMissing asset={asset} />
  return (
    <MediaFrame {...props} isWaiting={isWaiting} isPaused={isPaused} onToggle={() => videoToggle(held.current)}>
      <video
        ref={refSet}
        className={className}
        src={asset.url || undefined}
        poster={POSTER_NONE}
        preload="auto"
        muted={muted}
        playsInline
        onWaiting={onWaiting}
        onCanPlay={waitEnd}
        onLoadedData={waitEnd}
        onError={() => {
          waitEnd()
          onError()
        }}
        onLoadedMetadata={({ currentTarget: video }) => {
          const isLong = Number.isFinite(video.duration) && video.duration > START_LEAST_DURATION
          if (isLong && !progress.current.hasSkipped) video.currentTime = START_SECONDS
          progress.current.hasSkipped = true
        }}
        onPlaying={() => {
          waitEnd()
          progress.current.hasPlayed = true
          setIsPaused(false)
        }}
        onPause={() => setIsPaused(true)}
        onPlay={() => setIsPaused(false)}
      />
    </MediaFrame>
  )
}
