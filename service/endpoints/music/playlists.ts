/*
 * Turns stored playlists into the records that are sent out, and works out which track of a
 * station is playing at a given moment. Nothing about playback is stored: the place follows from
 * the clock and the track lengths, so equal inputs give equal places. The track list that is built
 * for a playlist is also the one its place, length and count are taken from, and they have to stay
 * together, since the place is an index into that list.
 */
import type { NowPlaying, Playlist, RadioTracks, Track } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import type { StoredPlaylist } from '../../store/communityKinds'
import { trackRecords } from './tracks'

export function playlistTracks(call: Pick<ServiceCall, 'store' | 'addresses'>, playlist: StoredPlaylist): Track[] {
  // The store is asked once for all ids. The map then restores the playlist's own order and its
  // repeats: the ids a, b, a with b gone give a, a.
  const known = new Map(call.store.find('track', { id: playlist.trackIds }).map((track) => [track.id, track]))
  return trackRecords(
    call,
    playlist.trackIds.flatMap((id) => known.get(id) ?? []),
  )
}

/** A track without a file has no time on air. */
const secondsOf = ({ file, duration }: Pick<Track, 'file' | 'duration'>) => (file ? (duration ?? 0) : 0)
const lengthOf = (tracks: Track[]) => tracks.reduce((sum, track) => sum + secondsOf(track), 0)

/** One clock for all listeners: a playlist runs round and round, as if it had begun in 1970. */
export function onAir({ isOffAir }: StoredPlaylist, tracks: Track[], now: Date): RadioTracks['playback'] {
  const length = lengthOf(tracks)
  // A length of zero must stop here, because the remainder below would be NaN.
  if (!length || isOffAir) return undefined
  // With tracks of 100, 0 and 60 seconds, 1100 seconds after the start of 1970 leave 1100 % 160 =
  // 140. The first track takes 100 of it, the second has no time, and the third is playing at
  // second 40.
  let offsetSec = (now.getTime() / 1000) % length
  // The search also uses up the offset, so when it stops, what remains is the place within the
  // track that was found.
  const trackIndex = tracks.findIndex((track) => {
    if (offsetSec < secondsOf(track)) return true
    offsetSec -= secondsOf(track)
    return false
  })
  return { trackIndex, offsetSec: Math.floor(offsetSec) }
}

function nowPlaying(playlist: StoredPlaylist, tracks: Track[], now: Date): NowPlaying | undefined {
  const position = onAir(playlist, tracks, now)
  if (!position) return undefined
  const { id, title, album, urlThumb } = tracks[position.trackIndex]!
  return {
    ...position,
    albumTrackId: id,
    trackTitle: title,
    gameTitle: album.game.title,
    ...(urlThumb && { urlThumb }),
  }
}

export function playlistRecords(
  call: Pick<ServiceCall, 'store' | 'addresses' | 'now'>,
  playlists: StoredPlaylist[],
): Playlist[] {
  return playlists.map((stored) => {
    // The fields taken out here are internal and must not reach the answer. The owner goes out
    // again as userId, if there is one.
    const { accountId, trackIds: _, isOffAir: __, ...playlist } = stored
    const tracks = playlistTracks(call, stored)
    const cover = call.addresses.media(`/media/poster/${encodeURIComponent(playlist.name)}.svg`)
    const playing = nowPlaying(stored, tracks, call.now)
    return {
      ...playlist,
      ...(accountId && { userId: accountId }),
      trackCount: tracks.length,
      duration: lengthOf(tracks),
      urlThumb: cover,
      urlFrontCover: cover,
      ...(tracks[0] && { album: { game: tracks[0].album.game } }),
      ...(playing && { nowPlaying: playing }),
    }
  })
}

/** The service's own stations, and with the scope "all" the player's and those of others that are promoted. */
export function radios({ store, account, query }: ServiceCall): StoredPlaylist[] {
  const isAll = query.text('scope') === 'all'
  // Promoted playlists need the scope "all" as well: the flag alone has no effect.
  const withPromoted = isAll && query.flag('includePromoted')
  // A playlist without an owner belongs to the service. Lower priorities come first, and one
  // without a priority counts as 999.
  return store
    .find('playlist')
    .filter(({ accountId, type, isPromoted }) =>
      accountId === null || accountId === account.id
        ? type === 'RADIO' && (isAll || accountId === null)
        : withPromoted && isPromoted,
    )
    .sort((a, b) => (a.priority ?? 999) - (b.priority ?? 999))
}
