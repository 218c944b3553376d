import type { EnumerationValue } from './EnumerationValue'

// MANUAL appears only on files that a matching job hands back.
export const UserFileSourceType = {
  WORKER_SCAN: 'WORKER_SCAN',
  USER_SCAN: 'USER_SCAN',
  MAME_MERGED_SET: 'MAME_MERGED_SET',
  MANUAL: 'MANUAL',
} as const
export type UserFileSourceType = EnumerationValue<typeof UserFileSourceType>

// COMPLETE is a confident match. SKIPPED is set by the matching jobs only.
export const UserFileMatchModeType = {
  DEFAULT: 'DEFAULT',
  COMPLETE: 'COMPLETE',
  FAILED: 'FAILED',
  SKIPPED: 'SKIPPED',
} as const
export type UserFileMatchModeType = EnumerationValue<typeof UserFileMatchModeType>

export const UserFileMatchSourceType = {
  AUTO_DB_CATALOG: 'AUTO_DB_CATALOG',
  AUTO_TITLE_EXACT: 'AUTO_TITLE_EXACT',
  AUTO_TITLE_FUZZY: 'AUTO_TITLE_FUZZY',
  AUTO_STEAM_APP_ID: 'AUTO_STEAM_APP_ID',
  AUTO_MAME_CODE: 'AUTO_MAME_CODE',
  MANUAL_USER: 'MANUAL_USER',
} as const
export type UserFileMatchSourceType = EnumerationValue<typeof UserFileMatchSourceType>

// The kinds of the player's own collections; the first two exist for every account.
export const PlaylistKind = {
  FAVORITES: 'FAVORITES',
  DISCOVERY: 'DISCOVERY',
  CUSTOM: 'CUSTOM',
} as const
export type PlaylistKind = EnumerationValue<typeof PlaylistKind>
