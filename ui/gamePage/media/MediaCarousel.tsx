/*
 * Shows one slide large above a strip of thumbnails, and decides when a trailer may start, must
 * wait or must be silent. `position` holds both the slide and the permission to start by itself; a
 * move, a pause by the player or a changed list sets the two together. The mounted `video` element
 * comes back through a ref into state, where the effects play or pause it and the controls use it.
 * A game or a dialog holds the trailer, whereas music only silences it.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useCallback, useEffect, useMemo, useState } from 'react'
import type { GameAsset } from '../../../common/records'
import { videoPlay } from '../../game/media/MediaFrame'
import { slideKindOf, slidesChoose } from '../../game/media/mediaSlides'
import { isMotionReduced } from '../../kit/isMotionReduced'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { useGamePlay } from '../../state/play/GamePlayProvider'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import { MediaSlide } from './MediaSlide'
import { ThumbStrip } from './ThumbStrip'
import { TrailerControls } from './TrailerControls'
import { useTheater } from './useTheater'
import { useTrailerSound } from './useTrailerSound'
import './media.css'

interface MediaCarouselProps {
  assets: readonly GameAsset[]
  className?: string
  mainViewClassName?: string
  /** In pixels. */
  thumbnailHeight?: number
  thumbnailGap?: number
  /**
   * Counts in the slides that are shown, not in `assets`, and is clamped to them: 5 with three
   * slides opens index 2.
   */
  initialIndex?: number
  /** Every asset in its order, in place of the chosen slides. */
  showAllAssets?: boolean
  /** A dialog lies over it: the trailer waits until that is closed. */
  isCovered?: boolean
}

/** The game's trailers and pictures: one large, and all of them in a strip below. */
export function MediaCarousel({
  assets,
  className = '',
  mainViewClassName = '',
  thumbnailHeight = 99,
  thumbnailGap = 8,
  initialIndex = 0,
  showAllAssets = false,
  isCovered = false,
}: MediaCarouselProps) {
  const { appSettings } = useAppSettings()
  const { isGamePlaying } = useGamePlay()
  const isHeld = isGamePlaying || isCovered
  const hasAutoplay = appSettings.steamCarouselVideoAutoplay !== false && !isMotionReduced()
  const slides = useMemo(() => (showAllAssets ? assets : slidesChoose(assets)), [assets, showAllAssets])
  // Chosen from the images alone, because `MediaSlide` shows it in place of a film of the video
  // site when there is no local server to play it.
  const picture = useMemo(() => slidesChoose(assets.filter((asset) => slideKindOf(asset) === 'image'))[0], [assets])
  const isMusicHeard = usePlaylist((player) => player.playerControlsIsVisible || player.isPlaying)
  const isDucked = isMusicHeard || isHeld

  const [position, setPosition] = useState({ index: 0, isAutoplay: hasAutoplay })
  const [isTheater, setIsTheater] = useState(false)
  // The carousel starts anew only when its pictures change, not with every new record of the game.
  const list = `${hasAutoplay} ${initialIndex} ${slides.map(({ id, url }) => `${id} ${url}`).join()}`
  const [listShown, setListShown] = useState<string>()
  // Setting state while rendering makes React render again before it updates the children, so no
  // old index reaches them. `listShown` must be set here too, or the condition would stay true and
  // the render would repeat without end.
  if (list !== listShown) {
    setListShown(list)
    setPosition({ index: Math.max(0, Math.min(initialIndex, slides.length - 1)), isAutoplay: hasAutoplay })
    setIsTheater(false)
  }

  // Until that second render the old index may be too large for a shorter list. With no slides the
  // index is -1 and `slide` is undefined.
  const index = Math.min(position.index, slides.length - 1)
  const slide = slides[index]
  const kind = slide && slideKindOf(slide)
  const isPlayable = kind === 'file' || kind === 'stream'
  // State and not a ref object, because the effects and the controls must follow when the element
  // appears or goes.
  const [video, setVideo] = useState<HTMLVideoElement | null>(null)
  const sound = useTrailerSound(isDucked)

  const isStarting = position.isAutoplay && !isHeld
  // biome-ignore lint/correctness/useExhaustiveDependencies: it also begins again when the music has ended.
  useEffect(() => {
    if (isStarting) videoPlay(video)
  }, [video, isStarting, isDucked])
  useEffect(() => {
    // Nothing here resumes the trailer: when the hold ends, `isStarting` turns true again and the
    // effect above plays it, unless the player had paused it.
    if (isHeld) video?.pause()
  }, [video, isHeld])

  // The added length keeps a step back from 0 in range: with three slides, (-1 + 3) % 3 = 2. Going
  // from the last slide to the first withholds autoplay; other moves allow it again if the
  // settings do, even after a pause.
  const slideGo = (target: number) => {
    const next = (target + slides.length) % slides.length
    const isAroundTheEnd = index === slides.length - 1 && next === 0
    setPosition({ index: next, isAutoplay: hasAutoplay && !isAroundTheEnd })
  }
  const theaterClose = useCallback(() => setIsTheater(false), [])
  const theaterRef = useTheater(isTheater, theaterClose)

  // The key of `MediaSlide` holds the URL too: a slide reads its prefetched URL and its start
  // parameters once, so another URL needs a new mount.
  return (
    <div className={`media-carousel ${className}`} data-focus-area>
      <div className="media-place">
        {/* The same elements with and without theater mode, so that the trailer plays on. */}
        <div ref={theaterRef} className="media-theater" popover={isTheater ? 'manual' : undefined}>
          {isTheater && (
            <button
              type="button"
              className="media-theater-exit"
              aria-label="Exit theater mode"
              onClick={theaterClose}
            />
          )}
          <div className={`media-view ${mainViewClassName}`}>
            {slide && (
              <MediaSlide
                key={`${slide.id} ${slide.url}`}
                asset={slide}
                picture={picture}
                index={index}
                isAutoplay={position.isAutoplay}
                isHeld={isHeld}
                volume={sound.effectiveVolume}
                videoRef={setVideo}
              />
            )}
            {isPlayable && video && (
              <TrailerControls
                key={slide.id}
                video={video}
                sound={sound}
                // What the player has paused stays so, also when the music or a game ends, or a dialog closes.
                onPause={() => setPosition({ index, isAutoplay: false })}
                isTheater={isTheater}
                onTheaterToggle={() => setIsTheater(!isTheater)}
              />
            )}
            {slides.length > 1 && (
              <>
                <CarouselArrow direction="prev" onClick={() => slideGo(index - 1)} />
                <CarouselArrow direction="next" onClick={() => slideGo(index + 1)} />
              </>
            )}
          </div>
        </div>
      </div>
      {slides.length > 1 && (
        <ThumbStrip
          assets={slides}
          currentIndex={index}
          thumbnailHeight={thumbnailHeight}
          thumbnailGap={thumbnailGap}
          onThumbnailClick={slideGo}
        />
      )}
    </div>
  )
}

interface CarouselArrowProps {
  direction: 'prev' | 'next'
  onClick: () => void
  className?: string
}

function CarouselArrow({ direction, onClick, className = '' }: CarouselArrowProps) {
  // The icon is hidden from assistive technology, so the label is the button's only name.
  const Icon = direction === 'prev' ? ChevronLeft : ChevronRight
  return (
    <button
      type="button"
      className={`kit-disc media-arrow ${className}`}
      data-direction={direction}
      aria-label={direction === 'prev' ? 'Previous media' : 'Next media'}
      onClick={onClick}
    >
      <Icon size={26} aria-hidden />
    </button>
  )
}
