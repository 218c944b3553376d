import { readFileSync } from 'node:fs'
import type { CoreFlags, IpcFlags } from '../../common/channel/Ipc'
import type { BuildSettings } from '../system/buildSettings'

/** The flags that `ipc` offers to the page without a call. */
export function pageFlagsGet(
  settings: BuildSettings,
  ownFlags: Pick<CoreFlags, 'inputDiagnosticsEnabled' | 'hasScaleFx'>,
  platform = process.platform as IpcFlags['platform'],
  environment: NodeJS.ProcessEnv = process.env,
): CoreFlags {
  const isLinux = platform === 'linux'
  return {
    platform,
    isSteamDeckHardware: isLinux && (environment.STEAM_DECK_HARDWARE === '1' || Boolean(environment.SteamDeck)),
    isLaunchedBySteam: isLinux && Boolean(environment.SteamAppId || environment.SteamGameId),
    isSteamGameMode: isLinux && environment.XDG_CURRENT_DESKTOP === 'gamescope',
    ...ownFlags,
    healthUrl: settings.healthUrl,
    retroAchievementsUrl: settings.retroAchievementsUrl,
    retroAchievementsMediaUrl: settings.retroAchievementsMediaUrl,
    videoThumbnailUrl: settings.videoThumbnailUrl,
    trackerPicturesUrl: settings.trackerPicturesUrl,
    storageUrl: settings.storageUrl,
    golvelliusGameId: settings.golvelliusGameId,
    quizVideoHosts: settings.quizVideoHosts,
  }
}

/** Runs in every page of the main window before the page's own scripts. */
export function pageScriptCreate(flags: CoreFlags, bridgeFile: string): string {
  return `globalThis.vantorFlags = ${JSON.stringify(flags)};\n${readFileSync(bridgeFile, 'utf8')}`
}
