import { useEffect } from 'react'
import { LoadFailure } from '../../kit/LoadFailure'
import { Spinner } from '../../kit/Spinner'
import { useGameDetails } from '../../state/gameDetails/GameDetailsStore'
import { SERVICE_SILENT } from '../../state/loader/channelErrors'
import { useAnswerWait } from '../../state/loader/useAnswerWait'
import { AlbumPanel } from './AlbumPanel'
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
  const retry = () => void (gameId && fetchGameAlbums(gameId))
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: isLoadingAlbums && albums.length === 0,
    hasFailed: albumsError !== null,
    attempt: gameId ?? '',
    // An answer that was under way when the connection broke may never come.
    onBack: () => {
      if (isLate || albumsError !== null) retry()
    },
  })
  const error = isGivenUp ? SERVICE_SILENT : albumsError

  if (albums.length > 0)
    return (
      <SteppedTabs
        tabs={albums.map((album) => ({ key: album.id, label: album.title, body: <AlbumTrackList album={album} /> }))}
        onClose={onClose}
      />
    )
  if (isLoadingAlbums || error !== null)
    return (
      <AlbumPanel title="Soundtrack" onClose={onClose}>
        {error === null ? (
          <Spinner isLate className="flex-1" />
        ) : (
          <LoadFailure className="flex-1" title="The soundtrack could not be loaded." text={error} onRetry={retry} />
        )}
      </AlbumPanel>
    )
  return <GameAlbumRequest onClose={onClose} />
}
