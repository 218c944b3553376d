import type { Emulator, LaunchEmulator, LauncherDescriptor, LaunchSession, UserFile } from '../records'

export interface EmulatorCalls {
  gamePlay(userFile: UserFile, launcher: LauncherDescriptor): Promise<GamePlayResult>
  gameIsRunning(): Promise<boolean>
  // All that the in-app emulator needs to start a game.
  webLaunchSessionPrepare(userFile: UserFile, launcher: LauncherDescriptor): Promise<LaunchSession>
  emulatorFirmwareStatus(userEmulator: LaunchEmulator): Promise<EmulatorFirmwareStatus>
  emulatorFirmwareInstall(userEmulator: LaunchEmulator): Promise<{ success: boolean; message: string }>
  resourceLocationsGet(userEmulator: LaunchEmulator): Promise<EmulatorResourceLocation[]>
  installPathsGet(emulator: Emulator): Promise<{ pathBase: string | null; pathData: string | null }>
  afterBiosConfirmed(userEmulator: LaunchEmulator, biosFolder: string): Promise<BiosConfirmedResult>
  externalRetroarchCoresSync(
    userEmulator: LaunchEmulator,
    folder: string,
    catalogCores: Emulator['cores'],
  ): Promise<ExternalCoresSyncResult>
}

export interface GamePlayResult {
  userFile?: UserFile
  userEmulator?: LaunchEmulator
  success: boolean
}

export interface EmulatorFirmwareStatus {
  supported: boolean
  packageReady: boolean
  installed: boolean
  installable: boolean
}

export interface EmulatorResourceLocation {
  editable: boolean
  type: string
  path: string
  fileName?: string
}

export interface BiosConfirmedResult {
  ok: boolean
  error?: string
  targets?: unknown
}

export interface ExternalCoresSyncResult {
  matched: number
  deregistered: number
  unmatchedFiles: string[]
}
