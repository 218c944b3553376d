import type { LaunchOptions } from '../system/launchOptions'
import { isSteamDeckSession } from '../system/steamDeckSession'

/** Command-line switches for the browser that draws the window. */
export function browserSwitchesGet(
  options: Pick<LaunchOptions, 'remoteDebuggingPort'>,
  platform: NodeJS.Platform = process.platform,
  isSteamDeck = isSteamDeckSession(),
): string[] {
  return [
    '--disable-features=Autofill',
    ...(platform === 'linux' ? ['--enable-features=VaapiVideoDecodeLinuxGL'] : []),
    ...(isSteamDeck ? ['--no-sandbox', '--in-process-gpu'] : []),
    ...(options.remoteDebuggingPort ? [`--remote-debugging-port=${options.remoteDebuggingPort}`] : []),
  ]
}
