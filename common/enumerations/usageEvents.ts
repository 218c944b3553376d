/*
 * Fixes the texts that describe a usage event: where it arose, what happened and which kind of
 * record it concerns. The three unions are independent of each other.
 */
import type { EnumerationValue } from './EnumerationValue'

export const UsageEventSource = {
  APP: 'APP',
  BROWSER: 'BROWSER',
} as const
export type UsageEventSource = EnumerationValue<typeof UsageEventSource>

export const UsageEventType = {
  PLAY: 'PLAY',
  PLAY_END: 'PLAY_END',
  VIEW: 'VIEW',
  TRACK_PLAY: 'TRACK_PLAY',
  WEBSHARE_ENABLED: 'WEBSHARE_ENABLED',
  DISCORD_LINKED: 'DISCORD_LINKED',
  DISCORD_POST_CREATED: 'DISCORD_POST_CREATED',
  LIBRARY_SEARCH: 'LIBRARY_SEARCH',
  COLLECTION_VIEW: 'COLLECTION_VIEW',
  NAV_BUTTONS: 'NAV_BUTTONS',
  BIG_PICTURE: 'BIG_PICTURE',
  STATE_LOAD: 'STATE_LOAD',
  RA_HARDCORE_TOGGLED: 'RA_HARDCORE_TOGGLED',
  CLOUD_SAVE_RENAMED: 'CLOUD_SAVE_RENAMED',
} as const
export type UsageEventType = EnumerationValue<typeof UsageEventType>

/**
 * Nothing here ties an entity to an event: TRACK_PLAY together with SYSTEM compiles, so whoever
 * builds an event must choose a fitting pair.
 */
export const UsageEntityType = {
  COLLECTION: 'COLLECTION',
  GAME: 'GAME',
  SYSTEM: 'SYSTEM',
  TRACK: 'TRACK',
} as const
export type UsageEntityType = EnumerationValue<typeof UsageEntityType>
