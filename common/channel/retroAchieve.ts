import type { SystemCodeType } from '../enumerations'

export interface RetroAchieveCalls {
  // The hash is null, too, where there is no file, or nothing in it that RetroAchievements has a hash for.
  hashFile(path: string, systemCode: SystemCodeType): Promise<RomHashAnswer>
  supportedSystems(): Promise<SystemCodeType[]>
}

export interface RomHashAnswer {
  hash: string | null
  // Null when RetroAchievements does not know the system.
  raConsoleId: number | null
  error?: string
}
