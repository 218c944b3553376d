/*
 * Fixes the texts for kinds of account, log files, log panels, sides and the keys of the local
 * store. Every object is paired with the union of its values, so code that names a member and code
 * that declares a parameter use the same word.
 */
import type { EnumerationValue } from './EnumerationValue'

export const UserType = {
  ADMIN: 'ADMIN',
  USER: 'USER',
} as const
export type UserType = EnumerationValue<typeof UserType>

// The two log files.
export const LogTarget = {
  ERROR: 'ERROR',
  COMBINED: 'COMBINED',
} as const
export type LogTarget = EnumerationValue<typeof LogTarget>

// The panels beside the picture of the in-app emulator.
export const LogCategoryType = {
  DEBUG: 'DEBUG',
  RA: 'RA',
  GAME: 'GAME',
} as const
export type LogCategoryType = EnumerationValue<typeof LogCategoryType>

export const SideType = {
  LEFT: 'LEFT',
  RIGHT: 'RIGHT',
} as const
export type SideType = EnumerationValue<typeof SideType>

// Named keys of the local store.
export const StorageKey = {
  API_KEYS: 'API_KEYS',
  APP_UPDATE_REMINDER: 'APP_UPDATE_REMINDER',
  APP_SETTINGS: 'APP_SETTINGS',
  CONTROLLER_PORT_ASSIGNMENTS: 'CONTROLLER_PORT_ASSIGNMENTS',
  GAMES_MENU_STATES: 'GAMES_MENU_STATES',
  IMPORTS_PENDING: 'IMPORTS_PENDING',
  PLAY_STATS_SYNC: 'PLAY_STATS_SYNC',
  RA_UNLOCKS_UNSENT: 'RA_UNLOCKS_UNSENT',
  STEAM_DECK_CONTROLLER_SETUP: 'STEAM_DECK_CONTROLLER_SETUP',
  SYSTEMS_MENU_SETTINGS: 'SYSTEMS_MENU_SETTINGS',
  SYSTEMS_AUTO_SAVE: 'SYSTEMS_AUTO_SAVE',
  THEME_SETTINGS: 'THEME_SETTINGS',
  TOKEN: 'TOKEN',
  USER_NAME: 'USER_NAME',
} as const
/**
 * Accepts the listed texts only, so a misspelled key does not compile. When a value above is
 * changed, whatever was stored under the old text is no longer found.
 */
export type StorageKey = EnumerationValue<typeof StorageKey>
