import { expect, test } from 'vitest'
import { buildSettingsGet } from '../system/buildSettings'
import { pageFlagsGet } from './pageScript'

test.each([
  { platform: 'linux', environment: { STEAM_DECK_HARDWARE: '1' }, on: ['isSteamDeckHardware'] },
  { platform: 'linux', environment: { STEAM_DECK_HARDWARE: 'yes' }, on: [] },
  {
    platform: 'linux',
    environment: { SteamDeck: '0', SteamGameId: '7' },
    on: ['isSteamDeckHardware', 'isLaunchedBySteam'],
  },
  { platform: 'linux', environment: { XDG_CURRENT_DESKTOP: 'gamescope' }, on: ['isSteamGameMode'] },
  { platform: 'win32', environment: { SteamDeck: '1', SteamAppId: '7', XDG_CURRENT_DESKTOP: 'gamescope' }, on: [] },
] as const)('on $platform, $environment turns on $on', ({ platform, environment, on }) => {
  const flags = pageFlagsGet(
    buildSettingsGet({}),
    { inputDiagnosticsEnabled: false, hasScaleFx: false },
    platform,
    environment,
  )
  expect(Object.entries(flags).flatMap(([name, value]) => (value === true ? [name] : []))).toEqual(on)
})
