/*
 * Draws the controls over a trailer and works directly on the video element it is given. The
 * element holds the playback state: presses and slider moves act on it, its events feed a clock
 * hook, and the clock renders the bar again. Sound and theater mode belong to the caller and come
 * in as values with callbacks, while the autoplay choice is kept in the app settings. Full screen
 * is read from the document, so leaving it with the Escape key updates the button too.
 */
import {
  Expand,
  type LucideIcon,
  Pause,
  Play,
  RectangleHorizontal,
  Settings,
  Shrink,
  Volume2,
  VolumeX,
} from 'lucide-react'
import { type CSSProperties, type FocusEvent, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { videoToggle } from '../../game/media/MediaFrame'
import { useTopLayer } from '../../input/useTopLayer'
import { formatDuration } from '../../kit/format/formatters'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'
import type { TrailerSound } from './useTrailerSound'

interface TrailerControlsProps {
  video: HTMLVideoElement
  sound: TrailerSound
  /** The player has paused the trailer himself. */
  onPause: () => void
  isTheater: boolean
  onTheaterToggle: () => void
}

const FLASH_MS = 500

/** Lies over a trailer: a press anywhere pauses it, and the bar below has everything else. */
export function TrailerControls({ video, sound, onPause, isTheater, onTheaterToggle }: TrailerControlsProps) {
  const { duration, time, isPaused } = useVideoClock(video)
  const [flash, setFlash] = useState<'play' | 'pause' | null>(null)
  useEffect(() => {
    // A second press within the 500 ms switches flash to the other value, so the cleanup drops the
    // old timer and the new symbol gets its full time.
    if (!flash) return
    const timer = setTimeout(() => setFlash(null), FLASH_MS)
    return () => clearTimeout(timer)
  }, [flash])
  const toggle = () => {
    // The symbol shows what the press brings about, so a paused video flashes the play symbol.
    // Both reads of paused have to come before videoToggle, which acts on that state.
    setFlash(video.paused ? 'play' : 'pause')
    if (!video.paused) onPause()
    videoToggle(video)
  }
  const seek = (target: number) => {
    // Keeps the target within the trailer: with a duration of 90, a target of 95 gives 90 and -3
    // gives 0. A duration of 0 means unknown, and then just the lower bound holds. A NaN target
    // survives Math.max, and the last || 0 turns it into 0, because setting currentTime to NaN
    // throws.
    video.currentTime = Math.max(0, duration ? Math.min(target, duration) : target) || 0
  }
  const FlashIcon = flash === 'play' ? Play : Pause
  const isFullScreen = useIsFullScreen()
  const barRef = useRef<HTMLDivElement>(null)

  return (
    <>
      <button
        type="button"
        className="media-surface"
        aria-label="Play or pause the trailer"
        onClick={toggle}
        // The bar lies within the area of this button, where the steering of the focus finds no control ahead.
        onKeyDown={(event) => {
          // Without preventDefault the arrow key could also scroll the page. The query passes over
          // the seek slider, which is an input, and lands on the play or pause button.
          if (event.key !== 'ArrowDown') return
          event.preventDefault()
          barRef.current?.querySelector('button')?.focus({ focusVisible: true } as FocusOptions)
        }}
      />
      {flash && (
        <span className="kit-disc media-badge media-flash">
          <FlashIcon size={30} className="fill-current" aria-hidden />
        </span>
      )}
      <div ref={barRef} className="media-bar">
        <Slider
          label="Seek trailer"
          caption="Trailer progress"
          className="media-seek"
          max={duration || 1}
          step={0.1}
          value={time}
          filled={duration ? time / duration : 0}
          onChange={seek}
        />
        <div className="media-bar-row">
          <BarButton
            label={isPaused ? 'Play trailer' : 'Pause trailer'}
            icon={isPaused ? Play : Pause}
            onClick={toggle}
          />
          <VolumeControl sound={sound} />
          <span className="media-time">
            {formatDuration(Math.floor(time))} / {formatDuration(Math.floor(duration))}
          </span>
          <PlaybackSettings />
          <BarButton
            label={isTheater ? 'Disable theater mode' : 'Enable theater mode'}
            icon={RectangleHorizontal}
            onClick={onTheaterToggle}
          />
          <BarButton
            label={isFullScreen ? 'Exit trailer fullscreen' : 'Enter trailer fullscreen'}
            icon={isFullScreen ? Shrink : Expand}
            onClick={() => {
              // Both calls return a promise that is rejected when the browser refuses the change.
              // Nothing has to be undone then, since the label and the icon follow the document
              // and not this press.
              const change = document.fullscreenElement ? document.exitFullscreen() : video.requestFullscreen()
              change.catch(() => undefined)
            }}
          />
        </div>
      </div>
    </>
  )
}

interface BarButtonProps {
  label: string
  icon: LucideIcon
  /**
   * Left out for buttons that open nothing: undefined omits aria-expanded, whereas false would
   * announce something closed that can be opened.
   */
  isOpen?: boolean
  onClick: () => void
}

const BarButton = ({ label, icon: Icon, isOpen, onClick }: BarButtonProps) => (
  <button
    type="button"
    className="media-bar-button"
    aria-label={label}
    title={label}
    aria-expanded={isOpen}
    onClick={onClick}
  >
    <Icon size={19} aria-hidden />
  </button>
)

interface SliderProps {
  label: string
  caption: string
  className?: string
  max: number
  step: number
  value: number
  /** 0 to 1. */
  filled: number
  onChange: (value: number) => void
}

/**
 * The rest props carry max, step and value to the input, which is controlled, so the handle stays
 * put unless the caller answers onChange with a new value. The fill is handed to the stylesheet as
 * a custom property: 0.25 becomes 25%.
 */
const Slider = ({ label, caption, className = '', filled, onChange, ...range }: SliderProps) => (
  <label className={`media-slider ${className}`}>
    <span className="sr-only">{caption}</span>
    <input
      type="range"
      min={0}
      {...range}
      aria-label={label}
      style={{ '--filled': `${filled * 100}%` } as CSSProperties}
      onChange={(event) => onChange(event.target.valueAsNumber)}
      // Gives the focus of the slider up: while it has the focus, the bar stays visible.
      onPointerUp={({ currentTarget }) => currentTarget.blur()}
    />
  </label>
)

const VOLUME_HIDE_MS = 180

/**
 * The slider appears when the pointer or the focus enters the span, and goes 180 ms after a hide
 * is asked for. Coming back within that time cancels the hide, because show clears the same timer.
 */
function VolumeControl({ sound }: { sound: TrailerSound }) {
  const [isShown, setIsShown] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Keeps a pending hide from running after the control is gone.
  useEffect(() => () => clearTimeout(timer.current), [])
  const show = () => {
    clearTimeout(timer.current)
    setIsShown(true)
  }
  const hideSoon = () => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setIsShown(false), VOLUME_HIDE_MS)
  }
  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    // Focus that moves between the button and the slider stays inside the span and hides nothing.
    // The hover check matters because the slider gives up its focus when the pointer is released:
    // without it, the slider would vanish under a pointer that still rests on it.
    if (!currentTarget.contains(relatedTarget) && !currentTarget.matches(':hover')) hideSoon()
  }
  // While muted, the slider stands at 0, but sound.volume keeps its own value and is shown again
  // after unmuting.
  const heard = sound.isMuted ? 0 : sound.volume
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only shows the slider inside.
    <span className="media-volume" onPointerEnter={show} onPointerLeave={hideSoon} onFocus={show} onBlur={onBlur}>
      <BarButton
        label={sound.isMuted ? 'Unmute trailer' : 'Mute trailer'}
        icon={sound.isMuted ? VolumeX : Volume2}
        onClick={sound.muteToggle}
      />
      {isShown && (
        <Slider
          label="Trailer volume"
          caption="Trailer volume"
          max={1}
          step={0.01}
          value={heard}
          filled={heard}
          onChange={sound.volumeChange}
        />
      )}
    </span>
  )
}

function PlaybackSettings() {
  const { appSettings, appSettingsUpdate } = useAppSettings()
  const [isOpen, setIsOpen] = useState(false)
  const ref = useRef<HTMLSpanElement>(null)
  useTopLayer([ref], isOpen, () => setIsOpen(false))
  const autoplayChange = (steamCarouselVideoAutoplay: boolean) => {
    // The other settings are spread in, so that changing this one does not drop them. The checkbox
    // shows the value from appSettings and has no state of its own; a setting that was never
    // stored counts as on, since it is compared with false.
    appSettingsUpdate({ ...appSettings, steamCarouselVideoAutoplay }).catch((error) =>
      console.error('[MediaCarousel] The setting could not be stored:', error),
    )
  }
  return (
    <span ref={ref} className="relative ml-auto">
      <BarButton label="Trailer playback settings" icon={Settings} isOpen={isOpen} onClick={() => setIsOpen(!isOpen)} />
      {isOpen && (
        <span className="media-settings">
          <label>
            <input
              type="checkbox"
              checked={appSettings.steamCarouselVideoAutoplay !== false}
              onChange={(event) => autoplayChange(event.target.checked)}
            />
            Autoplay trailers
          </label>
        </span>
      )}
    </span>
  )
}

/**
 * Between them these events cover the three values of the clock: the length, the position and
 * whether the video is paused. Without the fitting event, the bar would show an old value until
 * another one fires.
 */
const CLOCK_EVENTS = ['loadedmetadata', 'durationchange', 'timeupdate', 'seeking', 'ended', 'play', 'pause']

function useVideoClock(video: HTMLVideoElement) {
  // The duration is NaN before the metadata has loaded and Infinity for an endless stream. Both
  // become 0, which the controls take as unknown: the seek slider then has a maximum of 1 and no
  // fill.
  const clockRead = () => ({
    duration: Number.isFinite(video.duration) ? video.duration : 0,
    time: video.currentTime,
    isPaused: video.paused,
  })
  const [clock, setClock] = useState(clockRead)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reads nothing but the video.
  useEffect(() => {
    const onChange = () => setClock(clockRead())
    // Reads the state once without waiting for an event, since the video may have been exchanged,
    // or may have changed between the render and this effect.
    onChange()
    for (const event of CLOCK_EVENTS) video.addEventListener(event, onChange)
    return () => {
      for (const event of CLOCK_EVENTS) video.removeEventListener(event, onChange)
    }
  }, [video])
  return clock
}

/**
 * The snapshot is a boolean, so the controls render again when full screen begins or ends,
 * whichever element fills the screen.
 */
const useIsFullScreen = () =>
  useSyncExternalStore(
    (onChange) => {
      document.addEventListener('fullscreenchange', onChange)
      return () => document.removeEventListener('fullscreenchange', onChange)
    },
    () => document.fullscreenElement !== null,
  )
