export interface SteamCalls {
  isSteamInstalled(): Promise<boolean>
  findSteamPath(): Promise<string | null>
  getSteamLibraries(): Promise<SteamLibrary[]>
  detectSteamGames(): Promise<SteamDetectionResult>
}

export interface SteamLibrary {
  // As Steam's own list has it: on Windows with doubled backslashes.
  path: string
  apps: unknown
}

export interface SteamDetectionResult {
  found: boolean
  steamPath: string | null
  libraries: SteamLibrary[]
  games: SteamInstalledGame[]
}

export interface SteamInstalledGame {
  appId: string
  name: string
  installDir: string
  fullPath: string
  // In bytes.
  sizeOnDisk: number
  libraryPath: string
}
