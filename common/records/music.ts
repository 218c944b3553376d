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
  duration: number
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
  urlThumb?: Url
  urlVideoPreview?: Url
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
  userId?: Id
  isPromoted: boolean
  promotedOrder?: number
  priority?: number
  systemCodes: SystemCodeType[]
  trackCount: number
  duration: number
  urlThumb: Url | null
  urlFrontCover: Url | null
  album?: { game: Game }
  // Missing: off air.
  nowPlaying?: NowPlaying
  radioStationMeta?: { callsign: string; frequencyMhz: string; signalBarsLit: number }
}

export interface RadioTracks {
  tracks: Track[]
  playback?: { trackIndex: number; offsetSec: number }
}
