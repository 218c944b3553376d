/*
 * Joins stored tracks with their albums and games into the records that are sent out. One way in
 * takes a list of tracks from any games, the other starts from one game and goes down through its
 * albums. Both use the same private builder, so a track has the same form either way.
 */
import type { Album, Game, Track } from '../../../common/records'
import type { StoredTrack } from '../../store/communityKinds'
import { type GameContext, gamesByIds } from '../games'

const trackRecord = (track: StoredTrack, albumTitle: string, game: Game, { addresses }: GameContext): Track => ({
  id: track.id,
  title: track.title,
  trackNumber: track.trackNumber,
  duration: track.duration,
  file: track.isWithoutFile ? null : addresses.media(`/media/track/${track.id}.wav`),
  urlThumb: game.urlFrontCoverPortrait,
  urlVideoPreview: null,
  album: { id: track.albumId, title: albumTitle, game },
})

/** In the given order. The games come without their asset lists: hundreds of tracks can be asked for at once. */
export function trackRecords(context: GameContext, tracks: StoredTrack[]): Track[] {
  const games = gamesByIds(
    context,
    tracks.map((track) => track.gameId),
    true,
  )
  // Tracks of one album repeat its id; the set lets one query load each album once.
  const albumIds = [...new Set(tracks.map((track) => track.albumId))]
  const albums = new Map(context.store.find('album', { id: albumIds }).map((album) => [album.id, album]))
  return tracks.flatMap((track) => {
    const game = games.get(track.gameId)
    const album = albums.get(track.albumId)
    // A track whose game or album is not found is left out, so the result can be shorter than the
    // input.
    return game && album ? [trackRecord(track, album.title, game, context)] : []
  })
}

export function gameAlbums(context: GameContext, gameId: string): Album[] {
  const game = gamesByIds(context, [gameId]).get(gameId)
  if (!game) return []
  return context.store.find('album', { gameId }).map((album) => ({
    ...album,
    game,
    tracks: context.store
      .find('track', { albumId: album.id })
      .map((track) => trackRecord(track, album.title, game, context)),
  }))
}
