// The hash by which RetroAchievements knows a dump of a game.
import type { SystemCodeType } from '../../common/enumerations'

export function isRaHashEnabled(_systemCode: SystemCodeType): boolean {
  return false
}

export async function hashFile(_path: string, _systemCode: SystemCodeType): Promise<string | null> {
  return null
}
