import { useRef, useState } from 'react'
import type { Id, Playlist, RadioTracks } from '../../../common/records'
import { apiListOrThrow, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { toastError } from '../../kit/AppToasts'
import { accountGuard } from '../../state/account/accountStores'
import { answerWithin } from '../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { uiLogAdd } from '../../state/log/uiLog'
import { usePlaylist } from '../player/PlaylistProvider'
import type { PlaylistValue } from '../player/playlistPlayer'
import { broadcastSnapshotGet } from './RadioStationsStore'
import { radioPlayTarget, radioPositionOf } from './radioStations'

type RadioPlayer = Pick<
  PlaylistValue,
  'playlistLoadRadioTracks' | 'discoveryControlsHide' | 'playlistControlsHide' | 'playerControlsShow'
>

/**
 * Joins a station where it is on air, or begins an ordinary playlist there. Until the service has answered with its
 * tracks, the player's queue and what plays stay as they are. A failure is told to the player.
 */
export async function radioStationStart(player: RadioPlayer, playlist: Playlist, logTag: string): Promise<void> {
  const isCurrentAccount = accountGuard()
  const target = radioPlayTarget(playlist)
  try {
    const { tracks, playback } = await radioTracksGet(playlist)
    if (!isCurrentAccount()) return
    if (!tracks.some(({ file }) => file)) throw new Error('It has no music that can be played.')
    // Settles only once the first track plays, which can take long.
    void player.playlistLoadRadioTracks(tracks, radioPositionOf(tracks, playback))
    player.discoveryControlsHide()
    player.playlistControlsHide()
    player.playerControlsShow()
  } catch (error) {
    if (!isCurrentAccount()) return
    const key = target.mode === 'station' ? target.stationKey : target.playlistId
    const reason = ipcErrorMessage(error)
    uiLogAdd('error', `${logTag} radio ${key}\n${reason}`)
    toastError(`${playlist.name} could not be started. ${reason}`)
  }
}

async function radioTracksGet(playlist: Playlist): Promise<RadioTracks> {
  const { apiVantor } = ipc
  const target = radioPlayTarget(playlist)
  if (target.mode === 'playlist') {
    const tracks = apiListOrThrow(await answerWithin(apiVantor.playlistTracksGet(target.playlistId)), NO_TRACKS)
    const items = await broadcastSnapshotGet()
    const item = items.find(({ playlistId }) => playlistId === playlist.id)
    return { tracks, playback: (item ? item.nowPlaying : playlist.nowPlaying) ?? undefined }
  }
  const request =
    target.mode === 'station'
      ? apiVantor.playlistRadioTracksGet(target.stationKey)
      : apiVantor.playlistRadioTracksByPlaylistIdGet(target.playlistId)
  const { tracks, playback } = serviceAnswerOrThrow(await answerWithin(request))
  if (!Array.isArray(tracks)) throw new Error(NO_TRACKS)
  return { tracks, playback }
}

const NO_TRACKS = 'The service sent no tracks.'

const BUSY_AFTER_MS = 200

/** For screens with stations: which one is being started, and what starts one. Others wait until it has. */
export function useRadioStationStart(logTag: string): [startingId: Id | null, start: (playlist: Playlist) => void] {
  const playlistLoadRadioTracks = usePlaylist((player) => player.playlistLoadRadioTracks)
  const discoveryControlsHide = usePlaylist((player) => player.discoveryControlsHide)
  const playlistControlsHide = usePlaylist((player) => player.playlistControlsHide)
  const playerControlsShow = usePlaylist((player) => player.playerControlsShow)
  const [startingId, setStartingId] = useState<Id | null>(null)
  const isStarting = useRef(false)
  const start = async (playlist: Playlist) => {
    if (isStarting.current) return
    isStarting.current = true
    // Most stations answer at once: a spinner would only flicker, and drawing it would hold up the sound.
    const timer = setTimeout(() => setStartingId(playlist.id), BUSY_AFTER_MS)
    const player = { playlistLoadRadioTracks, discoveryControlsHide, playlistControlsHide, playerControlsShow }
    await radioStationStart(player, playlist, logTag)
    clearTimeout(timer)
    isStarting.current = false
    setStartingId(null)
  }
  return [startingId, (playlist) => void start(playlist)]
}
