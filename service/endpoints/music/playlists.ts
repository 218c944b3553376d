import type { NowPlaying, Playlist, RadioTracks, Track } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import type { StoredPlaylist } from '../../store/communityKinds'
import { trackRecords } from './tracks'

export function playlistTracks(call: Pick<ServiceCall, 'store' | 'addresses'>, playlist: StoredPlaylist): Track[] {
  const known = new Map(call.store.find('track', { id: playlist.trackIds }).map((track) => [track.id, track]))
  return trackRecords(
    call,
    playlist.trackIds.flatMap((id) => known.get(id) ?? []),
  )
}

const lengthOf = (tracks: Pick<Track, 'duration'>[]) => tracks.reduce((sum, track) => sum + track.duration, 0)

/** One clock for all listeners: a playlist runs round and round, as if it had begun in 1970. */
export function onAir(tracks: Pick<Track, 'duration'>[], now: Date): RadioTracks['playback'] {
  const length = lengthOf(tracks)
  if (!length) return undefined
  let offsetSec = Math.floor(now.getTime() / 1000) % length
  const trackIndex = tracks.findIndex(({ duration }) => {
    if (offsetSec < duration) return true
    offsetSec -= duration
    return false
  })
  return { trackIndex, offsetSec }
}

export function nowPlaying(tracks: Track[], now: Date): NowPlaying | undefined {
  const position = onAir(tracks, now)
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
  return playlists.map(({ accountId, trackIds, ...playlist }) => {
    const tracks = playlistTracks(call, { accountId, trackIds, ...playlist })
    const cover = call.addresses.media(`/media/poster/${encodeURIComponent(playlist.name)}.svg`)
    const playing = nowPlaying(tracks, call.now)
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
  const withPromoted = isAll && query.flag('includePromoted')
  return store
    .find('playlist')
    .filter(({ accountId, type, isPromoted }) =>
      accountId === null || accountId === account.id
        ? type === 'RADIO' && (isAll || accountId === null)
        : withPromoted && isPromoted,
    )
    .sort((a, b) => (a.priority ?? 999) - (b.priority ?? 999))
}
