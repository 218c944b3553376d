import type { AppRecord } from '../records'
import type { ServiceAnswer } from '../serviceAnswer'

export interface AppCalls {
  // Nothing when the service has no record of this computer.
  appGet(): Promise<AppRecord | undefined>
  appVersionGet(): Promise<string>
  appInstallDirectoryGet(): Promise<string>
  appPathGet(name: string): Promise<string>
  appUpsert(record?: AppUpsertRecord | null): Promise<ServiceAnswer<unknown>>
  ipGet(): Promise<string>
  systemScaleFactorGet(): Promise<number>
  primaryDisplayGet(): Promise<{ width: number; height: number; scaleFactor: number }>
  zoomEffectiveDipWidthGet(): Promise<number>
  zoomFactorSet(factor: number): Promise<void>
  zoomFactorGet(): Promise<number>
  trayIsSupported(): Promise<boolean>
  windowIsVisible(): Promise<boolean>
  windowShow(): Promise<void>
  windowHideToTray(): Promise<void>
  loginItemGet(): Promise<LoginItem>
  loginItemSet(settings: LoginItem): Promise<LoginItem>
}

// Version, folders, address and settings are the core's to fill in.
export type AppUpsertRecord = Partial<Pick<AppRecord, 'webShareEnabled' | 'reachable' | 'port'>> & { settings?: object }

export interface LoginItem {
  openAtLogin: boolean
  openAsHidden: boolean
}
