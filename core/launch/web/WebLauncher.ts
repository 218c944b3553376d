// The launcher of games that run inside the program's window. It starts no process: the page gets a record of
// everything that the launch needs.
import { join } from 'node:path'
import type { Emulator, LaunchCore, LauncherDescriptor, LaunchSession, UserFile } from '../../../common/records'
import { EmulatorBase, type EmulatorPlace, type SaveFileScope } from '../launchers/EmulatorBase'
import type { LaunchCommand, LaunchMode } from '../launchers/LauncherBase'
import type { ResourceLocation } from '../launchers/resourceLocations'
import { RETROARCH_SAVE_EXTENSIONS, RETROARCH_STATE_EXTENSIONS } from '../launchers/retroarchConfig'
import { webSessionPrepare } from './webSessionPrepare'

export class WebLauncher extends EmulatorBase {
  override get launchMode(): LaunchMode {
    return 'WEB'
  }
  override get saveFileScope(): SaveFileScope {
    return 'PER_ROM_FILE'
  }
  override saveFileExtensionsGet() {
    return RETROARCH_SAVE_EXTENSIONS
  }
  override stateFileExtensionsGet() {
    return RETROARCH_STATE_EXTENSIONS
  }
  override stateFileThumbPathGet(statePath: string) {
    return `${statePath}.png`
  }

  override webLaunchSessionPrepare(userFile: UserFile, userEmulator: LauncherDescriptor): Promise<LaunchSession> {
    return webSessionPrepare(this.services, userFile, userEmulator)
  }

  override resourceLocationsGet({ path }: EmulatorPlace): ResourceLocation[] {
    if (!path) return []
    return [
      { type: 'states', path: `${path}/states`, editable: false },
      { type: 'saves', path: `${path}/saves`, editable: false },
      { type: 'system', path: `${path}/system`, editable: false },
      { type: 'cfg', path, fileName: 'retroarch.cfg', editable: true },
      { type: 'coreOptions', path, fileName: 'retroarch-core-options.cfg', editable: true },
    ]
  }

  override saveFileFolderDefaultGet(core?: LaunchCore | null): string | null {
    if (!this.userEmulator?.path) return null
    return join(this.userEmulator.path, 'saves', core?.pathCore || core?.emulatorCore?.title || '')
  }

  override installPathsGet(emulator: Pick<Emulator, 'path' | 'version'>) {
    const pathBase = this.installPathBaseGet({ ...emulator, version: emulator.version || 'web' })
    return { pathBase, pathData: null }
  }

  /** None: the page runs a core, and no program is started. */
  override programUsesGet() {
    return []
  }

  /** There is no program to ask about: PLAY asks about cores only. */
  override isKnown() {
    return true
  }

  /** Throws before any save is exchanged: `gamePlay` cannot start a game in the window. */
  override async gamePlayBefore(): Promise<void> {
    this.execArgsGet()
  }

  override execArgsGet(): LaunchCommand {
    throw new Error('The in-app emulator plays games in the window.')
  }
}
