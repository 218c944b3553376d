/** True on a Steam Deck and under gamescope: a small fixed screen and no tray. */
export function isSteamDeckSession(
  platform: NodeJS.Platform = process.platform,
  environment: NodeJS.ProcessEnv = process.env,
): boolean {
  if (platform !== 'linux') return false
  return (
    Boolean(environment.SteamDeck) ||
    Boolean(environment.PRESSURE_VESSEL_RUNTIME) ||
    environment.XDG_CURRENT_DESKTOP === 'gamescope'
  )
}
