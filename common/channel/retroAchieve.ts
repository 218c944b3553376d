import type { SystemCodeType } from '../enumerations'

export interface RetroAchieveCalls {
  // The hash is null when RetroAchievements does not know the system.
  hashFile(
    path: string,
    systemCode: SystemCodeType,
  ): Promise<{ hash: string | null; raConsoleId?: number; error?: string }>
  supportedSystems(): Promise<SystemCodeType[]>
}
