/** The service keeps the settings of the in-app emulator under this file key, for each emulator and core of a player. */
export const WEB_PREFS_FILE_NAME = 'vantor-web-prefs.json'
