import { useEffect, useRef, useState } from 'react'
import { useAppSettings } from '../../state/preferences/AppSettingsProvider'

const SAVE_DELAY_MS = 280

export interface TrailerSound {
  /** 0 to 1. */
  volume: number
  isMuted: boolean
  /** What is heard: nothing while the trailer gives way to music or a game. */
  effectiveVolume: number
  volumeChange(volume: number): void
  muteToggle(): void
}

const volumeRead = (volume: unknown): number =>
  typeof volume === 'number' && Number.isFinite(volume) ? Math.min(1, Math.max(0, volume)) : 0.5

/** The volume of all trailers, which is stored, and whether those of this carousel are muted, which is not. */
export function useTrailerSound(isDucked: boolean): TrailerSound {
  const { appSettings, appSettingsUpdate } = useAppSettings()
  const stored = volumeRead(appSettings.steamCarouselVideoVolume)
  const [storedShown, setStoredShown] = useState<number>()
  const [volume, setVolume] = useState(stored)
  const [isMuted, setIsMuted] = useState(stored <= 0)
  if (stored !== storedShown) {
    setStoredShown(stored)
    setVolume(stored)
    setIsMuted(stored <= 0)
  }

  const save = useRef<{ timer: ReturnType<typeof setTimeout>; volume: number }>(undefined)
  const saveNow = () => {
    if (!save.current) return
    const { timer, volume: steamCarouselVideoVolume } = save.current
    clearTimeout(timer)
    save.current = undefined
    appSettingsUpdate({ ...appSettings, steamCarouselVideoVolume }).catch((error) =>
      console.error('[MediaCarousel] The volume could not be stored:', error),
    )
  }
  // The whole record is stored, so it has to be the latest.
  const latestSaveNow = useRef(saveNow)
  latestSaveNow.current = saveNow
  useEffect(() => () => latestSaveNow.current(), [])

  return {
    volume,
    isMuted: isMuted || volume <= 0,
    effectiveVolume: isDucked || isMuted ? 0 : volume,
    volumeChange: (changed) => {
      setVolume(changed)
      setIsMuted(changed <= 0)
      clearTimeout(save.current?.timer)
      save.current = { timer: setTimeout(() => latestSaveNow.current(), SAVE_DELAY_MS), volume: changed }
    },
    muteToggle: () => setIsMuted(!isMuted),
  }
}
