export interface SteamCalls {
  isSteamInstalled(): Promise<boolean>
  findSteamPath(): Promise<string | null>
  getSteamLibraries(): Promise<SteamLibrary[]>
  detectSteamGames(): Promise<SteamGames>
}

export interface SteamLibrary {
  path: string
  apps: unknown
}

export interface SteamGames {
  found: boolean
  steamPath: string | null
  libraries: SteamLibrary[]
  games: SteamGame[]
}

export interface SteamGame {
  appId: string
  name: string
  installDir: string
  fullPath: string
  sizeOnDisk: number
  libraryPath: string
}
