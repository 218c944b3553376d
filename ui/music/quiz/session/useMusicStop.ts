import { usePlaylist } from '../../player/PlaylistProvider'

/** Silences the music player and puts it away: a quiz has its own sound. */
export function useMusicStop(): () => void {
  const playlistTrackClear = usePlaylist((player) => player.playlistTrackClear)
  const playerControlsHide = usePlaylist((player) => player.playerControlsHide)
  const playlistControlsHide = usePlaylist((player) => player.playlistControlsHide)
  const discoveryControlsHide = usePlaylist((player) => player.discoveryControlsHide)
  return () => {
    playlistTrackClear()
    playerControlsHide()
    playlistControlsHide()
    discoveryControlsHide()
  }
}
