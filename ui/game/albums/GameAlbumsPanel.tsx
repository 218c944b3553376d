/*
 * Loads the albums of the game in the details store and shows one of three things: a tab for each
 * album, a panel with a spinner or a failure, or a request form when there are none. The data
 * comes from the store, so the panel holds no state.
 */
import { useEffect } from 'react'
import { LoadFailure } from '../../kit/LoadFailure'
import { Spinner } from '../../kit/Spinner'
import { useGameDetails } from '../../state/gameDetails/GameDetailsStore'
import { AlbumPanel } from './AlbumPanel'
import { AlbumTrackList } from './AlbumTrackList'
import { GameAlbumRequest } from './GameAlbumRequest'
import { SteppedTabs } from './SteppedTabs'
import './albums.css'

/** The game's soundtracks, from which the player fills the queue of the music player. */
export function GameAlbumsPanel({ onClose }: { onClose: () => void }) {
  const { game, albums, isLoadingAlbums, albumsError, fetchGameAlbums } = useGameDetails()
  const gameId = game?.id
  // Runs again when another game's id arrives, and does nothing while there is no game.
  useEffect(() => {
    if (gameId) void fetchGameAlbums(gameId)
  }, [gameId, fetchGameAlbums])

  // Checked first, so albums already at hand stay visible during a reload or after a failed one.
  if (albums.length > 0)
    return (
      <SteppedTabs
        tabs={albums.map((album) => ({ key: album.id, label: album.title, body: <AlbumTrackList album={album} /> }))}
        onClose={onClose}
      />
    )
  // While loading, the spinner takes precedence over an earlier error.
  if (isLoadingAlbums || albumsError !== null)
    return (
      <AlbumPanel title="Soundtrack" onClose={onClose}>
        {isLoadingAlbums ? (
          <Spinner isLate className="flex-1" />
        ) : (
          <LoadFailure
            className="flex-1"
            title="The soundtrack could not be loaded."
            text={albumsError}
            onRetry={() => gameId && fetchGameAlbums(gameId)}
          />
        )}
      </AlbumPanel>
    )
  return <GameAlbumRequest onClose={onClose} />
}
