/*
 * Fixes the texts that tell what an asset shows, which media type it has and where it comes from.
 * Each constant object shares its name with a type that EnumerationValue derives from the object's
 * values, so one import serves as value and as type. `as const` keeps the literals: without it the
 * types would widen to `string` and accept any text.
 */
import type { EnumerationValue } from './EnumerationValue'

export const AssetType = {
  ARTWORK: 'ARTWORK',
  BACK_COVER: 'BACK_COVER',
  BACK_COVER_FANART: 'BACK_COVER_FANART',
  BACKGROUND: 'BACKGROUND',
  BACKGROUND_FANART: 'BACKGROUND_FANART',
  BEZEL_LEFT: 'BEZEL_LEFT',
  BEZEL_RIGHT: 'BEZEL_RIGHT',
  FLYER: 'FLYER',
  FLYER_BACK: 'FLYER_BACK',
  FLYER_FRONT: 'FLYER_FRONT',
  FLYER_FANART: 'FLYER_FANART',
  FRONT_COVER: 'FRONT_COVER',
  FRONT_COVER_BG: 'FRONT_COVER_BG',
  FRONT_COVER_FANART: 'FRONT_COVER_FANART',
  FRONT_COVER_RECONSTRUCTED: 'FRONT_COVER_RECONSTRUCTED',
  FRONT_COVER_PORTRAIT: 'FRONT_COVER_PORTRAIT',
  HEADER: 'HEADER',
  HERO: 'HERO',
  LOGO: 'LOGO',
  MANUAL: 'MANUAL',
  OTHER: 'OTHER',
  SCREENSHOT_GAMEPLAY: 'SCREENSHOT_GAMEPLAY',
  SCREENSHOT_GAME_TITLE: 'SCREENSHOT_GAME_TITLE',
  VIDEO_TRAILER: 'VIDEO_TRAILER',
} as const
export type AssetType = EnumerationValue<typeof AssetType>

/**
 * Key and value differ here, unlike in the other two objects: a record holds 'image/png', not
 * 'IMAGE_PNG'. OTHER is the general type for plain bytes.
 */
export const AssetMimeType = {
  IMAGE_PNG: 'image/png',
  IMAGE_JPEG: 'image/jpeg',
  IMAGE_WEBP: 'image/webp',
  VIDEO_MP4: 'video/mp4',
  AUDIO_AAC: 'audio/aac',
  AUDIO_MP3: 'audio/mp3',
  AUDIO_OGG: 'audio/ogg',
  OTHER: 'application/octet-stream',
} as const
export type AssetMimeType = EnumerationValue<typeof AssetMimeType>

export const AssetSourceType = {
  EMU_MOVIES: 'EMU_MOVIES',
  LAUNCH_BOX: 'LAUNCH_BOX',
  MOBY: 'MOBY',
  VANTOR: 'VANTOR',
  STEAM: 'STEAM',
  USER: 'USER',
  YOUTUBE: 'YOUTUBE',
  RA: 'RA',
} as const
export type AssetSourceType = EnumerationValue<typeof AssetSourceType>
