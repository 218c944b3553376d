// The player's settings, as they are stored under StorageKey.APP_SETTINGS and sent to the service whole.
export interface AppSettings {
  theme: string | null
  themeClasses: Record<string, string>
  serverPort: number
  isFullScreen: boolean
  systemMenuMinimized: boolean
  emulatorDebugBezel: boolean
  closeToTray: boolean
  startInBigPicture: boolean
  retroAchieveMode: boolean
  relatedGamesLegacy: boolean
  challengeAuthorMode: boolean
  webShareEnabled: boolean
  /** The service has not taken the last choice of `webShareEnabled` yet. */
  webShareUnsent?: boolean
  steamCarouselVideoVolume: number
  steamCarouselVideoAutoplay: boolean
}

export const APP_SETTINGS_DEFAULTS: Readonly<AppSettings> = {
  theme: 'dark',
  themeClasses: {},
  serverPort: 3333,
  isFullScreen: false,
  systemMenuMinimized: false,
  emulatorDebugBezel: false,
  closeToTray: true,
  startInBigPicture: false,
  retroAchieveMode: false,
  relatedGamesLegacy: false,
  challengeAuthorMode: false,
  webShareEnabled: false,
  steamCarouselVideoVolume: 0.5,
  steamCarouselVideoAutoplay: true,
}
