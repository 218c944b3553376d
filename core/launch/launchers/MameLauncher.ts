import { existsSync, readFileSync } from 'node:fs'
import { basename, dirname, extname, join } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher } from './FactsLauncher'
import type { LaunchCommand, LauncherServices } from './LauncherBase'

/** Settings that make MAME run scripts, which may start any program. It usually has a folder for plug-ins of its own. */
const SCRIPT_OPTION = /^((autoboot_script|autoboot_command|plugin) \S|pluginspath .*([ ;]\/(?!usr\/)|\.\.))/

export class MameLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.mame)
  }

  override programUsesGet(userFile: UserFile | null, userEmulator: LauncherDescriptor) {
    const { path, fileName } = this.resourceLocationsGet(userEmulator).find(({ type }) => type === 'config')!
    const file = join(path, fileName!)
    const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n') : []
    const scripts = lines.map((line) => line.trim().replace(/\s+/g, ' ')).filter((line) => SCRIPT_OPTION.test(line))
    return [...super.programUsesGet(userFile, userEmulator), ...scripts.map((line) => `${fileName}: ${line}`)]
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
