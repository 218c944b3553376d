/*
 * Fixes the texts for where an album comes from, what kind it is and how a track is rated, each as
 * an object with a union type of the same name.
 */
import type { EnumerationValue } from './EnumerationValue'

export const AlbumSource = {
  KHINSIDER: 'KHINSIDER',
  ZOPHAR: 'ZOPHAR',
  VANTOR: 'VANTOR',
} as const
export type AlbumSource = EnumerationValue<typeof AlbumSource>

export const AlbumType = {
  OST: 'OST',
  // The spelling that the service uses.
  ANOTHOLOGY: 'ANOTHOLOGY',
  COLLECTION: 'COLLECTION',
  OTHER: 'OTHER',
} as const
export type AlbumType = EnumerationValue<typeof AlbumType>

/**
 * There is no member for a track without a rating, so that state needs null or a missing value.
 */
export const TrackRatingType = {
  LIKE: 'LIKE',
  DISLIKE: 'DISLIKE',
} as const
export type TrackRatingType = EnumerationValue<typeof TrackRatingType>
