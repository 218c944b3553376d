/*
 * Puts the Halloween overlay into `document.body` and drives it from the state of the playlist.
 * The outer component decides whether the overlay exists and remembers the id of the track before.
 * The layer renders still elements marked with `data-part` and gives its root to
 * `atmosphereCreate`, which finds them by these marks. Its effects then turn playback into calls
 * of `activate`, `deactivate` and `burst`. The effect that creates the atmosphere must stay first,
 * as the others use the ref it fills.
 */
import { type RefObject, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { isHalloweenTrack } from '../player/isHalloweenTrack'
import { usePlaylist } from '../player/PlaylistProvider'
import { type Atmosphere, atmosphereCreate } from './atmosphere'
import './halloween.css'

const BAT_FRAMES = ['bat-wings-down.png?v=3', 'bat-wings-up.png?v=3']
const SPIDER_FRAMES = [1, 2, 3, 4].map((number) => `spider-${number}.png?v=1`)
const VECTOR_BAT_FRAMES = [
  'M44 12c-7 0-9 4-12 9C25 14 14 12 2 18c8 2 11 6 12 13 4-4 9-3 12 3 3-5 8-6 18 4 10-10 15-9 18-4 3-6 8-7 12-3 1-7 4-11 12-13-12-6-23-4-30 3-3-5-5-9-12-9z',
  'M44 16c-5 0-7 3-9 6C27 12 16 5 4 4c6 5 7 11 6 17 5-2 9 0 11 5 3-3 7-2 9 3 3-2 7 0 14 9 7-9 11-11 14-9 2-5 6-6 9-3 2-5 6-7 11-5-1-6 0-12 6-17-12 1-23 8-31 18-2-3-4-6-9-6z',
]
const range = (count: number) => Array.from({ length: count }, (_, at) => at)

/** Lies over the whole window while a track of the Halloween event plays. */
export function HalloweenAtmosphere() {
  const track = usePlaylist((player) => player.playlistCurrentTrack)
  const isActive = usePlaylist((player) => player.isPlaying && isHalloweenTrack(player.playlistCurrentTrack))
  // The overlay's elements are created when the first Halloween track plays, which for most players is never.
  const [isWanted, setIsWanted] = useState(isActive)
  // Setting state while rendering makes React render this component again before its children.
  // Nothing sets the flag back, so the layer is still there to fade out after the music and is
  // used again for the next Halloween track.
  if (isActive && !isWanted) setIsWanted(true)
  const trackId = track?.id ?? null
  // Followed from the start: the first Halloween track may come after one of another album.
  const trackIdBefore = useRef(trackId)
  // The effects of the layer run before this one, and still read the track before.
  useEffect(() => {
    trackIdBefore.current = trackId
  }, [trackId])
  return isWanted
    ? createPortal(
        <AtmosphereLayer isActive={isActive} trackId={trackId} trackIdBefore={trackIdBefore} />,
        document.body,
      )
    : null
}

interface AtmosphereLayerProps {
  isActive: boolean
  trackId: string | null
  /**
   * A ref instead of a value, because the effect must read the id from before the current render.
   */
  trackIdBefore: RefObject<string | null>
}

function AtmosphereLayer({ isActive, trackId, trackIdBefore }: AtmosphereLayerProps) {
  const layerRef = useRef<HTMLDivElement>(null)
  const atmosphere = useRef<Atmosphere>(null)
  useEffect(() => {
    const created = atmosphereCreate(layerRef.current!)
    atmosphere.current = created
    return () => created.remove()
  }, [])
  // Runs before the burst effect, so when a track change also starts the period, `burst` already
  // finds it running.
  useEffect(() => {
    if (isActive) atmosphere.current?.activate()
    else atmosphere.current?.deactivate()
  }, [isActive])
  // When track b follows a, the ref still holds a and the sparks fly. Pausing and resuming b finds
  // b in the ref and does nothing, nor does a first track with none before it.
  useEffect(() => {
    if (isActive && trackId && trackIdBefore.current && trackId !== trackIdBefore.current) atmosphere.current?.burst()
  }, [isActive, trackId, trackIdBefore])

  const frames = (names: string[]) =>
    names.map((name) => <img key={name} src={`/images/atmosphere/halloween/${name}`} alt="" data-frame />)
  // The marks are the contract with the atmosphere: flash, spider, ident and kicker are taken from
  // there without a check, so one of each must be present. The numbers of embers, sparks, bats and
  // letters can change freely, as it takes as many as it finds.
  return (
    <div ref={layerRef} className="halloween" aria-hidden>
      <div className="halloween-vignette" />
      <div className="halloween-top" />
      <div className="halloween-glow" data-part="glow" />
      <div className="halloween-bottom" />
      <div className="halloween-flash" data-part="flash" />
      {range(8).map((at) => (
        <i key={at} className="halloween-ember" data-part="ember" />
      ))}
      {range(16).map((at) => (
        <i key={at} className="halloween-spark" data-part="spark" />
      ))}
      {range(2).map((at) => (
        <div key={at} className="halloween-vector-bat" data-part="vectorBat">
          {VECTOR_BAT_FRAMES.map((path) => (
            <svg key={path} viewBox="0 0 88 40" data-frame aria-hidden>
              <path d={path} />
            </svg>
          ))}
        </div>
      ))}
      {range(2).map((at) => (
        <div key={at} className="halloween-bat" data-part="drawnBat">
          {frames(BAT_FRAMES)}
        </div>
      ))}
      <div className="halloween-spider" data-part="spider">
        {frames(SPIDER_FRAMES)}
      </div>
      <div className="halloween-ident" data-part="ident">
        <p data-part="kicker">On air</p>
        <div>
          {[...'Halloween'].map((letter, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the word never changes.
            <span key={at} data-part="letter">
              {letter}
            </span>
          ))}
        </div>
      </div>
    </div>
  )
}
