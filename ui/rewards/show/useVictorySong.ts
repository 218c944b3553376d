import { useEffect, useEffectEvent, useState } from 'react'
import { createStore, type StoreApi, useStore } from 'zustand'
import { usePlaylist } from '../../music/player/PlaylistProvider'
import { isVictoryTrack, VICTORY_TRACK } from '../../music/player/victoryTrack'
import { useCampaignRewardsPreview } from '../../state/account/useCampaignRewardsPreview'

/** Where the show stands once the song is over. */
const VICTORY_END_MS = 203_000
/** The position of a sound does not always reach its duration. */
const END_MARGIN_MS = 250
/** A song that has not begun by then will not be heard. */
const BEGIN_LIMIT_MS = 10_000

/** The position in the song, in milliseconds. */
export type SongClock = StoreApi<number>

/** What follows from the song's position. The component is drawn again only when that changes, not with every frame. */
export const useSongTime = <Value extends string | number | boolean | undefined>(
  clock: SongClock,
  select: (songMs: number) => Value,
): Value => useStore(clock, select)

export interface VictorySong {
  clock: SongClock
  /** "unheard": it is over, because it could not be played at all. */
  state: 'waiting' | 'running' | 'ended' | 'unheard'
  start(): void
}

/**
 * Plays the song, and follows its position forwards and backwards. Once the song is over it stays over: the player then
 * has his own music back in the same sound element, whose position means nothing to the show.
 */
export function useVictorySong(): VictorySong {
  const canPreview = useCampaignRewardsPreview()
  const audio = usePlaylist((player) => player.audioPlayer)
  const isPlaying = usePlaylist((player) => player.isPlaying)
  const isCurrent = usePlaylist((player) => isVictoryTrack(player.playlistCurrentTrack))
  const trackPlay = usePlaylist((player) => player.playlistTrackAddAndPlay)
  const playPause = usePlaylist((player) => player.playerPlayPause)
  const queueRestore = usePlaylist((player) => player.playlistIsolatedPlaybackRestore)
  const [clock] = useState(() => createStore(() => 0))
  const [state, setState] = useState<VictorySong['state']>('waiting')
  const isRunning = state === 'running'

  const ownMusicPause = useEffectEvent(() => {
    if (isPlaying) playPause()
  })
  useEffect(() => ownMusicPause(), [])

  const end = () => {
    setState(clock.getState() === 0 ? 'unheard' : 'ended')
    clock.setState(VICTORY_END_MS)
  }
  const positionRead = useEffectEvent(() => {
    if (clock.getState() === VICTORY_END_MS) return
    const durationMs = audio.duration * 1000
    const ms = audio.currentTime * 1000
    clock.setState(ms)
    if (durationMs > 0 && ms >= durationMs - END_MARGIN_MS) end()
  })
  useEffect(() => {
    if (!isRunning || !isCurrent) return
    // Also a song that is paused can be moved.
    for (const event of ['timeupdate', 'seeked']) audio.addEventListener(event, positionRead)
    let frame = 0
    const frameRead = () => {
      positionRead()
      frame = requestAnimationFrame(frameRead)
    }
    if (isPlaying) frame = requestAnimationFrame(frameRead)
    return () => {
      cancelAnimationFrame(frame)
      for (const event of ['timeupdate', 'seeked']) audio.removeEventListener(event, positionRead)
    }
  }, [audio, isRunning, isCurrent, isPlaying])

  // The player takes a song away that has ended or cannot be played.
  const isGone = isRunning && !isCurrent
  const goneHandle = useEffectEvent(end)
  useEffect(() => {
    if (isGone) goneHandle()
  }, [isGone])

  const silenceHandle = useEffectEvent(() => {
    if (clock.getState() > 0) return
    end()
    queueRestore()
  })
  useEffect(() => {
    if (!isRunning) return
    const timer = setTimeout(silenceHandle, BEGIN_LIMIT_MS)
    return () => clearTimeout(timer)
  }, [isRunning])

  return {
    clock,
    state,
    start() {
      // A song that cannot be played is taken out of the player, which ends the show as its end does.
      void trackPlay(VICTORY_TRACK, { showPlayerControls: canPreview, isolated: true })
      setState('running')
    },
  }
}
