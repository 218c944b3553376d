import { Pause, Play } from 'lucide-react'
import { type ReactNode, type Ref, useCallback, useLayoutEffect, useRef } from 'react'
import type { GameAsset } from '../../../common/records'
import { FallbackPicture } from '../../kit/covers/FallbackPicture'
import { NoPreviewPlaceholder } from '../../kit/covers/NoPreviewPlaceholder'
import { Spinner } from '../../kit/Spinner'

export const POSTER_NONE = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

export type PlayedAsset = Pick<GameAsset, 'url' | 'urlThumb'>

export interface MediaVideoProps {
  asset: PlayedAsset
  muted?: boolean
  /** 0 to 1. */
  volume?: number
  autoPlay?: boolean
  /** Replaces the style of the video itself. */
  className?: string
  /** A badge while it is paused, in place of the button that shows under the pointer. */
  showButtonOnlyWhenPaused?: boolean
  /** The caller has controls of its own. */
  hidePlayPauseButton?: boolean
  blurBackdrop?: boolean
  ref?: Ref<HTMLVideoElement>
}

/** A blurred copy behind the media, so that a frame of another shape shows no empty bars. */
export const BlurredBackdrop = ({ url }: { url: string }) => (
  <span className="media-backdrop" aria-hidden>
    <img src={url} alt="" draggable={false} />
  </span>
)

interface MediaFrameProps extends MediaVideoProps {
  isWaiting: boolean
  isPaused: boolean
  /** The video itself. */
  children: ReactNode
  onToggle: () => void
}

/** What lies behind and over a video, whatever plays it. */
export function MediaFrame({
  asset,
  blurBackdrop = false,
  hidePlayPauseButton = false,
  showButtonOnlyWhenPaused = false,
  isWaiting,
  isPaused,
  children,
  onToggle,
}: MediaFrameProps) {
  const hasControl = !hidePlayPauseButton && !isWaiting
  const Icon = isPaused ? Play : Pause
  return (
    <div className="media-player">
      {blurBackdrop && asset.urlThumb && <BlurredBackdrop url={asset.urlThumb} />}
      {children}
      {hasControl && !showButtonOnlyWhenPaused && (
        <button
          type="button"
          className="kit-disc media-badge media-player-button"
          aria-label={isPaused ? 'Play video' : 'Pause video'}
          onClick={onToggle}
        >
          <Icon size={28} className="fill-current" aria-hidden />
        </button>
      )}
      {hasControl && showButtonOnlyWhenPaused && isPaused && (
        <span className="kit-disc media-badge media-player-badge">
          <Play size={28} className="fill-current" aria-hidden />
        </span>
      )}
      {isWaiting && <Spinner className="media-waiting" />}
    </div>
  )
}

/** Takes the place of a film that cannot be loaded: its small picture, and why it stands still. */
export const FilmMissing = ({ asset: { urlThumb } }: { asset: PlayedAsset }) => (
  <div className="media-player">
    <FallbackPicture url={urlThumb} className="media-fitted">
      <NoPreviewPlaceholder />
    </FallbackPicture>
    <span className="media-missing">This trailer cannot be loaded</span>
  </div>
)

/** A reference to the video element that is shared with the caller. Sets the element's volume. */
export function useVideoElement(ref: Ref<HTMLVideoElement> | undefined, volume = 1) {
  const held = useRef<HTMLVideoElement>(null)
  const refSet = useCallback(
    (video: HTMLVideoElement | null) => {
      held.current = video
      if (typeof ref === 'function') ref(video)
      else if (ref) ref.current = video
    },
    [ref],
  )
  useLayoutEffect(() => {
    if (held.current) held.current.volume = Number.isFinite(volume) ? Math.min(1, Math.max(0, volume)) : 1
  }, [volume])
  return { held, refSet }
}

/** The browser may refuse to play before the first press in the page. The trailer then stays paused. */
export const videoPlay = (video: HTMLVideoElement | null): void => void video?.play()?.catch(() => undefined)

export function videoToggle(video: HTMLVideoElement | null): void {
  if (video?.paused) videoPlay(video)
  else video?.pause()
}
