// What the program reads from the records of radio stations. Stations and playlists share one record.
import type { SystemCodeType } from '../../../common/enumerations'
import type { Id, NowPlaying, Playlist, RadioTracks, Track } from '../../../common/records'
import { gamePortraitCoverUrl } from '../../game/GameAssetSelect'

type Named = Pick<Playlist, 'slug'>

/** The key under which the service has the tracks of the house station. */
const HOUSE_STATION_KEY = 'vantor'

const slugOf = ({ slug }: Named) => (slug ?? '').trim().toLowerCase()

export const radioStationSystemCode = ({ systemCodes }: Pick<Playlist, 'systemCodes'>): SystemCodeType | null =>
  systemCodes?.[0] ?? null

export const isHouseRadio = (playlist: Named): boolean => slugOf(playlist) === 'radio-vantor'
export const isEventRadio = (playlist: Named): boolean => slugOf(playlist).startsWith('radio-event-')
/** Featured stations have large cards. */
export const isFeaturedRadio = (playlist: Named): boolean => isHouseRadio(playlist) || isEventRadio(playlist)

export const eventRadios = (playlists: Playlist[]): Playlist[] =>
  playlists.filter(isEventRadio).sort((a, b) => a.name.localeCompare(b.name))
export const promotedEventRadios = (playlists: Playlist[]): Playlist[] =>
  eventRadios(playlists).filter(({ isPromoted }) => isPromoted)

export const radioStationKey = (playlist: Playlist): string | null =>
  isHouseRadio(playlist) ? HOUSE_STATION_KEY : radioStationSystemCode(playlist)

export type RadioPlayTarget =
  { mode: 'station'; stationKey: string } | { mode: 'radio-playlist' | 'playlist'; playlistId: Id }

/** The service has one call for the tracks of a station, one for those of a player's radio, one for playlists. */
export function radioPlayTarget(playlist: Playlist): RadioPlayTarget {
  if (playlist.type !== 'RADIO') return { mode: 'playlist', playlistId: playlist.id }
  const stationKey = playlist.sourceType === 'SYSTEM' && radioStationKey(playlist)
  return stationKey ? { mode: 'station', stationKey } : { mode: 'radio-playlist', playlistId: playlist.id }
}

export function nowPlayingLabel(playing: NowPlaying | null | undefined): string | null {
  if (!playing) return null
  const track = playing.trackTitle?.trim() || `Track ${playing.trackIndex + 1}`
  const game = playing.gameTitle?.trim()
  return game ? `${track} — ${game}` : track
}

export const nowPlayingTrackFind = (tracks: Track[], playing: NowPlaying | null | undefined): Track | null =>
  (playing && (tracks[playing.trackIndex] ?? tracks.find(({ id }) => id === playing.albumTrackId))) ?? null

export const radioThumbUrl = ({ urlThumb, album }: Pick<Playlist, 'urlThumb' | 'album'>): string | null =>
  urlThumb?.trim() || (album?.game && gamePortraitCoverUrl(album.game)) || null

/** Where to join the broadcast, counted among the tracks that can be played. */
export function radioPositionOf(
  tracks: Track[],
  playback: RadioTracks['playback'] | null,
): { startIndex: number; startOffsetSec: number } | undefined {
  if (!playback) return undefined
  const startIndex = tracks.slice(0, playback.trackIndex).filter(({ file }) => file).length
  if (tracks[playback.trackIndex]?.file) return { startIndex, startOffsetSec: playback.offsetSec }
  // What is on air cannot be played here, so the next track begins, or the first after the last one.
  const hasNext = tracks.slice(playback.trackIndex).some(({ file }) => file)
  return { startIndex: hasNext ? startIndex : 0, startOffsetSec: 0 }
}
