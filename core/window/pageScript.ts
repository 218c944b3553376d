import { readFileSync } from 'node:fs'
import type { BuildSettings } from '../settings/buildSettings'

/** What the UI's bridge knows about the computer before its first call. */
export function pageFlagsGet(
  settings: Pick<BuildSettings, 'healthUrl'>,
  inputDiagnosticsEnabled: boolean,
  platform: NodeJS.Platform = process.platform,
  environment: NodeJS.ProcessEnv = process.env,
) {
  const isLinux = platform === 'linux'
  return {
    platform,
    isSteamDeckHardware: isLinux && (environment.STEAM_DECK_HARDWARE === '1' || Boolean(environment.SteamDeck)),
    isLaunchedBySteam: isLinux && Boolean(environment.SteamAppId || environment.SteamGameId),
    isSteamGameMode: isLinux && environment.XDG_CURRENT_DESKTOP === 'gamescope',
    inputDiagnosticsEnabled,
    healthUrl: settings.healthUrl,
  }
}

/** Runs in every page of the main window before the page's own scripts. */
export function pageScriptBuild(flags: ReturnType<typeof pageFlagsGet>, bridgeFile: string): string {
  return `globalThis.vantorFlags = ${JSON.stringify(flags)};\n${readFileSync(bridgeFile, 'utf8')}`
}
