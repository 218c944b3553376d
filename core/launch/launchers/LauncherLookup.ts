// Which launcher starts a game: the one of its emulator, of Steam, or of PC games.
import type { Id, LaunchEmulator } from '../../../common/records'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from './EmulatorBase'
import type { LauncherBase, LauncherServices } from './LauncherBase'
import { emulatorPathNormalize, launcherCreate, launcherKeyFind } from './launcherKeys'
import { NativePcLauncher, NativePcMacLauncher } from './NativePcLauncher'
import { NativePcWindowsLauncher } from './NativePcWindowsLauncher'
import { SteamLauncher } from './SteamLauncher'

const NATIVE_LAUNCHERS: Partial<Record<NodeJS.Platform, typeof NativePcLauncher>> = {
  win32: NativePcWindowsLauncher,
  linux: NativePcLauncher,
  darwin: NativePcMacLauncher,
}

export class LauncherLookup {
  private readonly launcherKeyById = new Map<Id, string>()

  constructor(private readonly services: LauncherServices) {}

  instanceGet(userEmulator: LaunchEmulator): LauncherBase {
    if (userEmulator.exe === 'steam') return new SteamLauncher(this.services)
    if (userEmulator.exe === 'native') return this.instanceGetNativeLauncher()
    this.emulatorPathRegister(userEmulator.emulatorId, userEmulator.emulator?.path)
    return this.instanceGetByEmulatorId(userEmulator.emulatorId, userEmulator.exe)
  }

  instanceGetNativeLauncher(): NativePcLauncher {
    const NativeLauncher = NATIVE_LAUNCHERS[process.platform]
    if (!NativeLauncher) throw new Error(`Native launcher is not implemented for platform: ${process.platform}`)
    return new NativeLauncher(this.services)
  }

  /** Notes which emulator of the catalogue an id stands for: later calls may know no more than the id. */
  emulatorPathRegister(emulatorId: Id, path: string | null | undefined) {
    if (emulatorId && path) this.launcherKeyById.set(emulatorId, emulatorPathNormalize(path))
  }

  instanceGetByEmulatorId(emulatorId: Id, exe = ''): EmulatorBase {
    const key = this.launcherKeyById.get(emulatorId) ?? launcherKeyFind(exe)
    if (key === undefined) loggerGet().warn(`No id=>path mapping found for emulatorId: ${emulatorId}`)
    return launcherCreate(key ?? '', this.services)
  }
}
