import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { loggerGet } from '../../system/LoggerApi'
import type { FilesFormat } from '../saves/SavePlace'
import { configValuesSet } from './configValuesSet'
import type { EmulatorPlace } from './EmulatorBase'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher } from './FactsLauncher'
import type { LauncherServices } from './LauncherBase'

export class DuckStationLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.duckstation)
  }

  /** DuckStation names memory cards after the game, with a number for the slot: `Game_1.mcd`. */
  override saveFilesFormatGet(gameName: string): FilesFormat {
    return { ...super.saveFilesFormatGet(gameName), isNumbered: true }
  }

  override async afterBiosConfirmed(userEmulator: EmulatorPlace, biosFolder: string) {
    const folder = biosFolder?.trim()
    if (!folder || !existsSync(folder)) return { ok: false, error: 'bios_folder_not_found' }
    try {
      await this.startPrepare(userEmulator)
      const root = this.dataRootResolve(userEmulator)
      if (!root) return { ok: false, error: 'path_data_unresolved' }
      const path = join(root, 'settings.ini')
      await configValuesSet(this.services.apiFileSystem, path, {
        BIOS: { SearchDirectory: folder, SearchDirectoryRecursive: 'true' },
      })
      return { ok: true, targets: [path] }
    } catch (error) {
      return { ok: false, error: `duckstation_config_update_failed:${(error as Error).message}` }
    }
  }
}

export class Rpcs3Launcher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.rpcs3)
  }

  override async emulatorFirmwareStatus(userEmulator: EmulatorPlace) {
    const [installed, packageReady] = [this.isInstalled(userEmulator), Boolean(this.packageOf(userEmulator))]
    return { supported: true, packageReady, installed, installable: packageReady && !installed }
  }

  override async emulatorFirmwareInstall(userEmulator: EmulatorPlace) {
    if (this.isInstalled(userEmulator)) return { success: true, message: 'Firmware is already installed.' }
    const firmware = this.packageOf(userEmulator)
    if (!firmware)
      return {
        success: false,
        message: 'Firmware package not found. Select a valid PS3 firmware (.PUP) file first.',
      }
    loggerGet().info('RPCS3: Installing firmware')
    await this.externalProgramExec(`${userEmulator.path}/${userEmulator.exe}`, ['--installfw', firmware])
    if (!this.isInstalled(userEmulator))
      return {
        success: false,
        message: 'Firmware install did not complete. Please check RPCS3 logs and try again.',
      }
    this.services.apiBase.toastSuccess('RPCS3 firmware installed successfully.')
    return { success: true, message: '' }
  }

  private isInstalled = (place: EmulatorPlace) =>
    this.resourceLocationsGet(place).some(({ type, path }) => type === 'firmwareCheck' && existsSync(path))

  private packageOf({ pathBios }: EmulatorPlace): string | null {
    const path = pathBios?.trim() && resolve(pathBios.trim())
    return path && /\.pup$/i.test(path) && existsSync(path) ? path : null
  }
}
