import { basename, dirname, extname } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher } from './FactsLauncher'
import type { LaunchCommand, LauncherServices } from './LauncherBase'

export class MameLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.mame)
  }

  /** A set is started by its name, and MAME looks for it in the folder that it is told. */
  override execArgsGet(userFile: UserFile, userEmulator: LauncherDescriptor): LaunchCommand {
    const { path } = userFile
    const name = basename(path, extname(path))
    if (/^-|[\r\n]/.test(name)) throw new Error(`MAME would take the name "${name}" for an option. Rename the file.`)
    const command = super.execArgsGet(userFile, userEmulator) as LaunchCommand
    return { ...command, clFlags: ['-rompath'], clArgs: [dirname(path), name] }
  }
}
