/*
 * Fixes the texts that classify games, their input, regions and tags, and the look of library
 * cards. Each object lists the permitted texts, and the type of the same name is the union of
 * them. The check ends with compilation: a text read from a request or a store can still be one
 * that is not listed.
 */
import type { EnumerationValue } from './EnumerationValue'

/**
 * UNKNOWN is a text of its own, so a check for null or an empty text does not find it.
 */
export const GameReleaseType = {
  DLC: 'DLC',
  EARLY_ACCESS: 'EARLY_ACCESS',
  HACK: 'HACK',
  HOMEBREW: 'HOMEBREW',
  RELEASED: 'RELEASED',
  UNLICENSED: 'UNLICENSED',
  UNRELEASED: 'UNRELEASED',
  UNKNOWN: 'UNKNOWN',
} as const
export type GameReleaseType = EnumerationValue<typeof GameReleaseType>

export const GameInputProfileType = {
  SMS_LIGHT_PHASER: 'SMS_LIGHT_PHASER',
  MD_MENACER: 'MD_MENACER',
  MD_JUSTIFIER: 'MD_JUSTIFIER',
  NES_ZAPPER: 'NES_ZAPPER',
  NES_ZAPPER_VS: 'NES_ZAPPER_VS',
  SNES_SUPER_SCOPE: 'SNES_SUPER_SCOPE',
  SNES_JUSTIFIER: 'SNES_JUSTIFIER',
  SNES_JUSTIFIER_DUAL: 'SNES_JUSTIFIER_DUAL',
  PS1_GUNCON: 'PS1_GUNCON',
  PS1_KONAMI_GUN: 'PS1_KONAMI_GUN',
  STANDARD_CONTROLLER: 'STANDARD_CONTROLLER',
} as const
export type GameInputProfileType = EnumerationValue<typeof GameInputProfileType>

// JU and PC10 come only from the matching jobs, which read them in file names; they travel unchanged.
export const RegionType = {
  AS: 'AS',
  AU: 'AU',
  BR: 'BR',
  CN: 'CN',
  DE: 'DE',
  EU: 'EU',
  FN: 'FN',
  FR: 'FR',
  GR: 'GR',
  HK: 'HK',
  IT: 'IT',
  JP: 'JP',
  JU: 'JU',
  KR: 'KR',
  NA: 'NA',
  NL: 'NL',
  NO: 'NO',
  PC10: 'PC10',
  RU: 'RU',
  SA: 'SA',
  SP: 'SP',
  SW: 'SW',
  UK: 'UK',
  UNKNOWN: 'UNKNOWN',
  US: 'US',
  W: 'W',
} as const
/**
 * Only the exact capitals fit: 'US' is a RegionType, 'us' is none.
 */
export type RegionType = EnumerationValue<typeof RegionType>

export const TagCategoryType = {
  ART: 'ART',
  DIFFICULTY: 'DIFFICULTY',
  GAMEPLAY: 'GAMEPLAY',
  GENRE: 'GENRE',
  INTERFACE: 'INTERFACE',
  NARRATIVE: 'NARRATIVE',
  OTHER: 'OTHER',
  PACING: 'PACING',
  PERSPECTIVE: 'PERSPECTIVE',
  PLATFORM: 'PLATFORM',
  SETTING: 'SETTING',
  STYLE: 'STYLE',
  TAG: 'TAG',
  THEME: 'THEME',
  VEHICULAR: 'VEHICULAR',
  VISUAL: 'VISUAL',
} as const
export type TagCategoryType = EnumerationValue<typeof TagCategoryType>

/**
 * 'COLLECTION' is also a value of AlbumType and UsageEntityType. These are plain text unions, so
 * the compiler does not notice when such a shared value is passed for the wrong one.
 */
export const CollectionType = {
  COLLECTION: 'COLLECTION',
  FRANCHISE: 'FRANCHISE',
} as const
export type CollectionType = EnumerationValue<typeof CollectionType>

// The two styles of library cards.
export const CardType = {
  VANTOR: 'VANTOR',
  POSTER: 'POSTER',
} as const
export type CardType = EnumerationValue<typeof CardType>

// The picture on a library card.
export const ThumbType = {
  FRONT_COVER: 'FRONT_COVER',
  LOGO: 'LOGO',
  SCREENSHOT: 'SCREENSHOT',
  TITLE: 'TITLE',
} as const
/**
 * FRONT_COVER and LOGO are also values of AssetType, SCREENSHOT and TITLE are not. A ThumbType
 * therefore has to be translated before it can select an asset by its type.
 */
export type ThumbType = EnumerationValue<typeof ThumbType>
