import type { AlbumSource, AlbumType, SystemCodeType } from '../enumerations'
import type { Id, Url } from './basics'
import type { Game } from './games'

export interface Album {
  id: Id
  title: string
  type: AlbumType
  source: AlbumSource
  year: number | null
  game: Game
  tracks: Track[]
}

export interface Track {
  id: Id
  title: string
  trackNumber: number
  // Seconds.
  duration?: number | null
  // A track without a file is passed over.
  file: Url | null
  urlThumb: Url | null
  // A moving picture, no video.
  urlVideoPreview: Url | null
  album: { id: Id; title: string; game: Game }
}

// What a station plays at this moment.
export interface NowPlaying {
  trackIndex: number
  offsetSec: number
  albumTrackId: Id
  trackTitle: string
  gameTitle: string
  urlThumb?: Url | null
  urlVideoPreview?: Url | null
}

export interface Playlist {
  id: Id
  name: string
  description: string | null
  // "radio-vantor" is the house station, "radio-event-…" are stations of events.
  slug: string
  // "RADIO" or other.
  type: string
  // "SYSTEM" or other.
  sourceType: string
  // Missing: the service's own.
  userId?: Id | null
  isPromoted: boolean
  promotedOrder?: number | null
  priority?: number | null
  systemCodes: SystemCodeType[]
  trackCount?: number | null
  duration?: number | null
  urlThumb: Url | null
  urlFrontCover: Url | null
  album?: { game: Game } | null
  // Missing: off air.
  nowPlaying?: NowPlaying | null
  radioStationMeta?: { callsign: string; frequencyMhz: string; signalBarsLit: number } | null
}

export interface RadioTracks {
  tracks: Track[]
  playback?: { trackIndex: number; offsetSec: number } | null
}
