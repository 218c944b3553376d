import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { basename, dirname, join, resolve } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { configFileParse } from '../../files/configFiles/configFileText'
import { loggerGet } from '../../system/LoggerApi'
import { configValuesSet } from './configValuesSet'
import { EmulatorBase, type EmulatorPlace, type ProgramPlace } from './EmulatorBase'
import type { LaunchCommand } from './LauncherBase'
import type { ResourceLocation } from './resourceLocations'
import { homePathGet } from './systemInstall'

const CONFIG_FILE = 'config.yml'
const HOME_CONFIG_FOLDER = '.config/Vita3K'
// The firmware packages, each with the folders that installing it creates. One of them is enough to count as installed.
const MAIN_FIRMWARE = { fileName: 'PSVUPDAT.PUP', makes: ['os0', 'vs0'] }
const FONT_FIRMWARE = { fileName: 'PSP2UPDAT.PUP', makes: ['sa0'] }
const FIRMWARE = [MAIN_FIRMWARE, FONT_FIRMWARE]
const FIXED_VALUES = {
  'user-auto-connect': true,
  'initial-setup': true,
  'show-welcome': false,
  'display-info-message': false,
  'check-for-updates': false,
}

/** The folder beside the program that holds its data. On Linux the program itself may have that name. */
const portableFolderName = (installPath: string) =>
  statSync(join(installPath, 'Vita3K'), { throwIfNoEntry: false })?.isFile() ? 'Vita3K-data' : 'Vita3K'

const isVitaTitleId = (text: string | null | undefined): text is string => /^[a-z]{4}\d{5}$/i.test(text?.trim() ?? '')
const isText = (value: unknown) => typeof value === 'string' && value.trim() !== ''

export class Vita3kLauncher extends EmulatorBase {
  override resourceLocationsGet(place: EmulatorPlace): ResourceLocation[] {
    const pref = this.prefPathGet(place)
    if (!pref) return []
    return [
      { type: 'config', path: this.configFolderGet(place), fileName: CONFIG_FILE, editable: true },
      { type: 'firmwareCheck', path: `${pref}/os0`, editable: false },
      { type: 'firmwareCheckAlt', path: `${pref}/vs0`, editable: false },
      { type: 'firmwareCheckFont', path: `${pref}/sa0`, editable: false },
      { type: 'firmware', path: place.pathBios?.trim() || `${place.path}/firmware`, editable: false },
    ]
  }

  /** An installed title is started by its id; anything else as a file. */
  override execArgsGet(userFile: UserFile, { path, exe }: LauncherDescriptor): LaunchCommand {
    const titleId = this.installedTitleIdResolve(userFile)
    return {
      clFlags: titleId ? ['-r'] : [],
      clArgs: [titleId ?? userFile.path],
      execCommand: join(path, exe),
      spawnArgs: { windowsHide: false, cwd: path },
    }
  }

  installedTitleIdResolve({ catalogId, path }: UserFile): string | null {
    if (isVitaTitleId(catalogId)) return catalogId.trim().toUpperCase()
    const folder = basename(dirname(path))
    return /^eboot\.bin$/i.test(basename(path)) && isVitaTitleId(folder) ? folder.toUpperCase() : null
  }

  override async gamePlayBefore(userFile: UserFile, userEmulator: LauncherDescriptor) {
    await super.gamePlayBefore(userFile, userEmulator)
    await this.ensurePrefPathConfig(userEmulator)
  }

  /** The catalogue's settings come first, and these are added to them. */
  override async installPlaceholderConfigAfterBootstrap({ path }: EmulatorPlace) {
    if (this.isManagedInstallPath(path)) await this.ensurePrefPathConfig({ path })
  }

  override pathDataForRegistrationGet(place: ProgramPlace, pathData: string | null): string | null {
    return this.prefPathFromConfigGet(place) ?? super.pathDataForRegistrationGet(place, pathData)
  }

  /** On Linux, Vita3K does not look for its settings beside its program. Earlier versions of it did. */
  protected override isHomeUsed({ path }: ProgramPlace): boolean {
    if (process.platform !== 'linux' || this.isManagedInstallPath(path) || !existsSync(path)) return false
    return !existsSync(join(path, CONFIG_FILE))
  }

  private configFolderGet(place: ProgramPlace): string {
    return this.isDataAtHome(place) ? homePathGet(HOME_CONFIG_FOLDER) : place.path
  }

  override async emulatorFirmwareStatus(userEmulator: EmulatorPlace) {
    const [installed, packageReady] = [this.isMainInstalled(userEmulator), this.packagesOf(userEmulator) !== null]
    return { supported: true, packageReady, installed, installable: packageReady && !installed }
  }

  override async emulatorFirmwareInstall(userEmulator: EmulatorPlace) {
    if (this.isMainInstalled(userEmulator)) return { success: true, message: 'Firmware is already installed.' }
    const packages = this.packagesOf(userEmulator)
    if (!packages)
      return {
        success: false,
        message: 'Firmware packages not found. Select a folder containing PSVUPDAT.PUP and PSP2UPDAT.PUP first.',
      }
    loggerGet().info('Vita3K: Installing firmware')
    await this.ensurePrefPathConfig(userEmulator)
    const hasFonts = this.isAnyThere(userEmulator, FONT_FIRMWARE.makes)
    if (hasFonts) loggerGet().info('Vita3K: Skipping PSP2UPDAT.PUP install; font firmware already present.')
    for (const { path, fileName } of packages) {
      if (hasFonts && fileName === FONT_FIRMWARE.fileName) continue
      loggerGet().info(`Vita3K: Installing firmware package ${path}`)
      const program = join(userEmulator.path, userEmulator.exe ?? '')
      await this.externalProgramExec(program, ['--firmware', path], { windowsHide: false, cwd: userEmulator.path })
    }
    if (!this.isMainInstalled(userEmulator))
      return {
        success: false,
        message: 'Firmware install did not complete. Please check Vita3K logs and try again.',
      }
    this.services.apiBase.toastSuccess('Vita3K firmware installed successfully.')
    return { success: true, message: '' }
  }

  /** Where the emulator keeps its data. */
  prefPathGet(place: EmulatorPlace): string | null {
    const { path, pathData } = place
    if (!path) return null
    const isAtHome = this.isDataAtHome(place)
    const ownFolder = isAtHome ? homePathGet('.local/share/Vita3K/Vita3K') : join(path, portableFolderName(path))
    if (this.isManagedInstallPath(path)) return ownFolder
    const stored = isAtHome ? this.folderNamedByPlayer(path, pathData) : pathData?.trim()
    const chosen = stored && resolve(stored)
    return this.prefPathFromConfigGet(place) ?? (chosen && chosen !== resolve(path) ? chosen : ownFolder)
  }

  private prefPathFromConfigGet(place: ProgramPlace): string | null {
    const path = join(this.configFolderGet(place), CONFIG_FILE)
    if (!existsSync(path)) return null
    try {
      const value = configFileParse(readFileSync(path, 'utf8'), 'yml')?.['pref-path']
      return typeof value === 'string' && value.trim() ? resolve(place.path, value.trim()) : null
    } catch (error) {
      loggerGet().warn(`Vita3K: Failed to read pref-path from ${path}: ${(error as Error).message}`)
      return null
    }
  }

  private async ensurePrefPathConfig(place: EmulatorPlace) {
    const pref = this.prefPathGet(place)
    if (!pref || this.isDataAtHome(place)) return
    await mkdir(pref, { recursive: true })
    const isManaged = this.isManagedInstallPath(place.path)
    if (isManaged) await this.ensureDefaultUserProfile(pref)
    const portable = portableFolderName(place.path)
    const own = { 'pref-path': pref === join(place.path, portable) ? portable : pref, 'user-id': '00' }
    await configValuesSet(this.services.apiFileSystem, join(place.path, CONFIG_FILE), (present) => ({
      ...Object.fromEntries(Object.entries(own).filter(([key]) => isManaged || !isText(present[key]))),
      ...FIXED_VALUES,
    }))
  }

  private async ensureDefaultUserProfile(pref: string) {
    const profile = join(pref, 'ux0', 'user', '00')
    await mkdir(join(profile, 'savedata'), { recursive: true })
    const marker = join(profile, '.vantor-profile')
    if (!existsSync(marker)) await writeFile(marker, 'vantor\n')
  }

  private isAnyThere(place: EmulatorPlace, folders: string[]): boolean {
    const pref = this.prefPathGet(place)
    return pref !== null && folders.some((folder) => existsSync(join(pref, folder)))
  }
  private isMainInstalled = (place: EmulatorPlace) => this.isAnyThere(place, MAIN_FIRMWARE.makes)

  /** The firmware packages in the chosen folder. Null unless both are there: one alone does not work. */
  private packagesOf({ pathBios }: EmulatorPlace) {
    const chosen = pathBios?.trim() && resolve(pathBios.trim())
    if (!chosen || !existsSync(chosen)) return null
    const folder = statSync(chosen).isDirectory() ? chosen : /\.pup$/i.test(chosen) ? dirname(chosen) : null
    const files = folder ? readdirSync(folder, { withFileTypes: true }).filter((entry) => entry.isFile()) : []
    const found = FIRMWARE.flatMap((firmware) => {
      const file = files.find(({ name }) => name.toUpperCase() === firmware.fileName)
      return folder && file ? [{ ...firmware, path: join(folder, file.name) }] : []
    })
    return found.length === FIRMWARE.length ? found : null
  }
}
