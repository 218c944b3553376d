import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { usePlaylist } from '../../player/PlaylistProvider'
import { type TrackSound, trackSoundCreate } from '../../player/trackSound'

interface QuestionSound {
  /** The tune cannot be heard. */
  hasFailed: boolean
  /** From its beginning. */
  replay(): void
}

/** Plays a file while the screen is open, as loud as the player has set his music. */
export function useQuestionSound(file: string | null, onPosition?: (seconds: number) => void): QuestionSound {
  const [hasFailed, setHasFailed] = useState(false)
  const volume = usePlaylist((player) => (player.isMuted ? 0 : player.volume / 100))
  const sound = useRef<TrackSound>(null)
  const position = useEffectEvent((seconds: number) => onPosition?.(seconds))
  const volumeGet = useEffectEvent(() => volume)
  useEffect(() => {
    if (!file) return
    setHasFailed(false)
    const playing = trackSoundCreate({
      onPosition: (seconds) => position(seconds),
      onEnd: (end) => setHasFailed(end.hasFailed),
    })
    playing.element.volume = volumeGet()
    sound.current = playing
    void playing.start(file)
    return () => playing.stop()
  }, [file])
  useEffect(() => {
    if (sound.current) sound.current.element.volume = volume
  }, [volume])
  return { hasFailed, replay: () => void (file && sound.current?.start(file)) }
}
