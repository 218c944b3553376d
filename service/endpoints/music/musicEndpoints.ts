/*
 * Answers the requests for a game's albums, requests for missing albums, track ratings, radio
 * stations and the tracks of playlists. The handlers look up and check what the path names, then
 * leave the building of tracks, playlists and the place on air to the neighbouring modules.
 * Ratings and album requests are kept once for each account and item: a handler looks for the
 * known record first and writes under its id again.
 */
import { TrackRatingType } from '../../../common/enumerations'
import type { RadioTracks } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import type { StoredPlaylist } from '../../store/communityKinds'
import { idNew } from '../../store/ids'
import { onAir, playlistRecords, playlistTracks, radios } from './playlists'
import { gameAlbums } from './tracks'

/**
 * Gives the caller's own request for the game, or null if there is none. Both album request
 * endpoints answer through it, so they have the same shape.
 */
function albumRequest({ store, account }: ServiceCall, gameId: string) {
  const known = store.first('albumRequest', { accountId: account.id, gameId })
  return known ? { url: known.url, status: known.status } : null
}

function trackRating({ store, account }: ServiceCall, trackId: string) {
  // An unknown track is refused here for reading and for writing alike, so no rating can be stored
  // for it.
  if (!store.get('track', trackId)) throw notFound('Track')
  return store.first('trackRating', { accountId: account.id, trackId })
}

/**
 * Takes undefined on purpose, so that callers can hand over the result of a search and the refusal
 * is made in one place.
 */
function radioTracks(call: ServiceCall, playlist: StoredPlaylist | undefined): RadioTracks {
  if (!playlist) throw notFound('Station')
  const tracks = playlistTracks(call, playlist)
  const playback = onAir(playlist, tracks, call.now)
  return { tracks, ...(playback && { playback }) }
}

export const musicEndpoints = [
  endpoint('GET /account/games/{gameId}/albums', (call) => gameAlbums(call, call.params.gameId)),

  endpoint('GET /account/games/{gameId}/album-requests', (call) => albumRequest(call, call.params.gameId)),

  endpoint('POST /account/games/{gameId}/album-requests', (call) => {
    const { store, account, params, body } = call
    const url = body.textRequired('url')
    if (!store.get('game', params.gameId)) throw notFound('Game')
    const known = store.first('albumRequest', { accountId: account.id, gameId: params.gameId })
    // The id of a known request is used again, so a new url replaces the old one and the status
    // starts over at PENDING.
    store.put('albumRequest', {
      id: known?.id ?? idNew(),
      accountId: account.id,
      gameId: params.gameId,
      url,
      status: 'PENDING',
    })
    return albumRequest(call, params.gameId)
  }),

  endpoint('GET /account/albums/tracks/{trackId}/rating', (call) => ({
    rating: trackRating(call, call.params.trackId)?.rating ?? null,
  })),

  endpoint('PUT /account/albums/tracks/{trackId}/rating', (call) => {
    const { store, account, body, params } = call
    const known = trackRating(call, params.trackId)
    const wanted = body.text('rating')
    // A missing, null or empty rating means that the player takes it back. Removing one that does
    // not exist is no error.
    if (!wanted) {
      if (known) store.remove('trackRating', known.id)
      return { rating: null }
    }
    // The search turns free text into a value of the enumeration. Anything else ends in the
    // refusal below before the store is touched.
    const rating = Object.values(TrackRatingType).find((value) => value === wanted)
    if (!rating) throw new Refusal(400, 'rating must be LIKE or DISLIKE')
    store.put('trackRating', { id: known?.id ?? idNew(), accountId: account.id, trackId: params.trackId, rating })
    return { rating }
  }),

  endpoint('GET /account/playlists/radios', (call) => playlistRecords(call, radios(call))),

  endpoint('GET /account/playlists/radios/broadcast', (call) => ({
    items: playlistRecords(call, radios(call)).map(({ id, nowPlaying = null }) => ({ playlistId: id, nowPlaying })),
  })),

  endpoint('GET /account/playlists/radios/{stationKey}/tracks', (call) => {
    const key = call.params.stationKey
    // Stations of players are left out, so a system code cannot lead to one of them. The key is
    // compared with a station's first system code, except for the one key that is matched by slug.
    const stations = call.store.find('playlist', { type: 'RADIO' }).filter(({ sourceType }) => sourceType === 'SYSTEM')
    return radioTracks(
      call,
      stations.find(({ slug, systemCodes }) => (key === 'vantor' ? slug === 'radio-vantor' : systemCodes[0] === key)),
    )
  }),

  endpoint('GET /account/playlists/{playlistId}/radio-tracks', (call) => {
    // A playlist of another type is treated like a missing one.
    const playlist = call.store.get('playlist', call.params.playlistId)
    return radioTracks(call, playlist?.type === 'RADIO' ? playlist : undefined)
  }),

  endpoint('GET /account/playlists/{playlistId}/tracks', (call) => {
    const playlist = call.store.get('playlist', call.params.playlistId)
    if (!playlist) throw notFound('Playlist')
    return playlistTracks(call, playlist)
  }),
]
