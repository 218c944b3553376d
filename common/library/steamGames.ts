// How Steam's games stand in the library beside those that lie in folders of the player's own.

/** The id of the folder record that stands for all Steam games. No folder on disk belongs to it. */
export const STEAM_FOLDER_ID = 'STEAM'

/** A game that is not installed has no folder: its path is an address that leads to Steam. */
export const steamAddressOf = (appId: string): string => `steam://${appId}`

export const isSteamAddress = (path: string): boolean => path.trim().toLowerCase().startsWith('steam:')
