import { existsSync, readdirSync } from 'node:fs'
import { copyFile, mkdir, readdir, writeFile } from 'node:fs/promises'
import { dirname, join, resolve } from 'node:path'
import type { Emulator, LauncherDescriptor, UserFile } from '../../../common/records'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorPlace, ProgramPlace } from './EmulatorBase'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher } from './FactsLauncher'
import type { LaunchCommand, LauncherServices } from './LauncherBase'
import type { ResourceLocation } from './resourceLocations'
import { isWriteRefused } from './systemInstall'

export class EdenLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.eden)
  }

  /** The emulator reads the player's keys only from folders of its own. They are copied and never read here. */
  override async afterBiosConfirmed(userEmulator: EmulatorPlace, biosFolder: string) {
    const folder = biosFolder?.trim()
    const failure = (error: string) => {
      loggerGet().warn(`Eden afterBiosConfirmed: ${error} folder=${folder}`)
      return { ok: false, error }
    }
    if (!folder || !existsSync(folder)) return failure('bios_folder_not_found')
    if (!existsSync(join(folder, 'prod.keys'))) return failure('prod_keys_not_found')
    const root = this.dataRootResolve(userEmulator)
    if (!root) return failure('path_data_unresolved')
    try {
      const ownFolder = join(userEmulator.path, 'user')
      const targets = [join(root, 'keys'), ...(existsSync(ownFolder) ? [join(ownFolder, 'keys')] : [])]
      const files = await readdir(folder, { withFileTypes: true })
      const keys = files.filter((file) => file.isFile() && /\.keys$/i.test(file.name))
      for (const target of new Set(targets.map((path) => resolve(path)))) {
        await mkdir(target, { recursive: true })
        for (const { name } of keys) await copyFile(join(folder, name), join(target, name))
        loggerGet().info(`Eden afterBiosConfirmed: copied ${keys.length} .keys files to ${target}`)
      }
      return { ok: true, targets }
    } catch (error) {
      return failure(`copy_failed:${(error as Error).message}`)
    }
  }
}

export class CemuLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.cemu)
  }

  override async initDynamicPaths({ id }: UserFile) {
    const folder = pathInside(this.resourceLocationGet('states')!.path, id)
    if (!folder) throw new Error(`The id of the game file leads out of the folder of states: ${id}`)
    await mkdir(folder, { recursive: true })
    this.dynamicPaths.push({ type: 'states', path: folder })
  }

  override async gamePlayBefore(userFile: UserFile, userEmulator: LauncherDescriptor) {
    await super.gamePlayBefore(userFile, userEmulator)
    await this.initDynamicPaths(userFile)
  }
}

export class DolphinLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.dolphin)
  }

  override startCommandGet(userEmulator: LauncherDescriptor): LaunchCommand {
    const folder = this.userFolderGet(userEmulator)
    return { ...super.startCommandGet(userEmulator), clFlags: folder ? ['-u', folder] : [] }
  }

  override execArgsGet(userFile: UserFile, userEmulator: LauncherDescriptor): LaunchCommand {
    const command = this.startCommandGet(userEmulator)
    return { ...command, clFlags: [...command.clFlags, '--exec'], clArgs: [userFile.path] }
  }

  override async startPrepare(userEmulator: EmulatorPlace) {
    await super.startPrepare(userEmulator)
    if (this.isDataAtHome(userEmulator)) return
    for (const folder of ['Config', 'StateSaves', 'GC'])
      await mkdir(join(userEmulator.path, 'User', folder), { recursive: true })
  }

  /** Where nobody may write beside the program, the player may be allowed to write into the folder "User" alone. */
  protected override isMarked(place: ProgramPlace): boolean {
    const { path } = place
    if (!isWriteRefused(path)) return super.isMarked(place)
    const folder = join(path, 'User')
    return existsSync(folder) && !isWriteRefused(folder)
  }

  /** Told another folder than the one that the player's own Dolphin uses, his game would begin anew. */
  private userFolderGet(userEmulator: LauncherDescriptor): string | null {
    const { path, pathData } = userEmulator
    const folder = this.isDataAtHome(userEmulator) ? this.folderNamedByPlayer(path, pathData) : path
    if (folder) return `${folder}/User`
    // On Linux, its folders of settings and data are two, and only Dolphin itself finds both.
    return process.platform === 'win32' ? this.dataRootResolve(userEmulator) : null
  }
}

export class AzaharLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, {
      ...emulatorFacts.azahar,
      dataRoot: ({ path, emulator }) => portableDataRoot(path, emulator?.path),
    })
  }

  protected override isMarked(place: ProgramPlace): boolean {
    return super.isMarked(appPlaceOf(place))
  }
  override async placePrepare(place: ProgramPlace) {
    await super.placePrepare(appPlaceOf(place))
  }

  override async prepareInstallDataLayout(installPath: string, { path }: Emulator) {
    await this.layoutEnsure(portableDataRoot(installPath, path))
  }

  override async startPrepare(place: EmulatorPlace) {
    if (!this.isDataAtHome(place)) await this.layoutEnsure(portableDataRoot(place.path, place.emulator?.path))
  }

  override async installPlaceholderConfigAfterBootstrap(place: EmulatorPlace) {
    const path = join(portableDataRoot(place.path, place.emulator?.path), 'config', 'qt-config.ini')
    await mkdir(dirname(path), { recursive: true })
    if (!existsSync(path)) await writeFile(path, '[General]\n')
  }

  override async initDynamicPaths() {
    const { path } = this.resourceLocationGet('states') as ResourceLocation
    this.dynamicPaths.push({ type: 'states', path })
  }

  override async gamePlayBefore(userFile: UserFile, userEmulator: LauncherDescriptor) {
    await this.startPrepare(userEmulator)
    await this.initDynamicPaths()
    await this.stateFilesDownload(userFile)
  }

  private async layoutEnsure(root: string) {
    for (const folder of ['config', 'states', 'nand', 'sdmc']) await mkdir(join(root, folder), { recursive: true })
  }
}

/** The folder "user" beside the program: on macOS that is beside the application, which may lie a folder deeper. */
function portableDataRoot(installPath: string, catalogPath: string | undefined): string {
  const path = (catalogPath ?? '').replaceAll('\\', '/').trim()
  const folder = path.includes('.app') ? dirname(path) : '.'
  if (folder !== '.') return `${installPath}/${folder}/user`
  return `${(process.platform === 'darwin' && appFolderFind(installPath)) || installPath}/user`
}

const appPlaceOf = (place: ProgramPlace) => ({ ...place, path: dirname(portableDataRoot(place.path, undefined)) })

function appFolderFind(folder: string): string | null {
  const foldersOf = (path: string) => {
    try {
      return readdirSync(path, { withFileTypes: true }).filter((entry) => entry.isDirectory())
    } catch {
      return [] // What cannot be read holds no application.
    }
  }
  const holdsApp = (path: string) => foldersOf(path).some(({ name }) => name.toLowerCase() === 'azahar.app')
  if (holdsApp(folder)) return folder
  const below = foldersOf(folder).filter(({ name }) => !name.endsWith('.app'))
  return below.map(({ name }) => join(folder, name)).find(holdsApp) ?? null
}
