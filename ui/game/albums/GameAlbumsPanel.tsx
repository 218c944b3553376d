import { useEffect } from 'react'
import { LoadFailure } from '../../kit/LoadFailure'
import { Spinner } from '../../kit/Spinner'
import { useGameDetails } from '../../state/gameDetails/GameDetailsStore'
import { AlbumTrackList } from './AlbumTrackList'
import { GameAlbumRequest } from './GameAlbumRequest'
import { SteppedTabs } from './SteppedTabs'
import './albums.css'

/** The game's soundtracks, from which the player fills the queue of the music player. */
export function GameAlbumsPanel({ onClose }: { onClose: () => void }) {
  const { game, albums, isLoadingAlbums, albumsError, fetchGameAlbums } = useGameDetails()
  const gameId = game?.id
  useEffect(() => {
    if (gameId) void fetchGameAlbums(gameId)
  }, [gameId, fetchGameAlbums])

  if (albums.length > 0)
    return (
      <SteppedTabs
        tabs={albums.map((album) => ({ key: album.id, label: album.title, body: <AlbumTrackList album={album} /> }))}
        onClose={onClose}
      />
    )
  if (isLoadingAlbums)
    return (
      <section className="album-panel">
        <Spinner isLate className="h-full" />
      </section>
    )
  if (albumsError !== null)
    return (
      <section className="album-panel">
        <LoadFailure
          className="h-full"
          title="The soundtrack could not be loaded."
          text={albumsError}
          onRetry={() => gameId && fetchGameAlbums(gameId)}
        />
      </section>
    )
  return <GameAlbumRequest onClose={onClose} />
}
