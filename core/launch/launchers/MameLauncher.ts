import { existsSync, readFileSync } from 'node:fs'
import { homedir } from 'node:os'
import { basename, dirname, extname, isAbsolute, join, resolve } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { isPathBelow } from '../../files/folders/pathInside'
import { emulatorFacts } from './emulatorFacts'
import { FactsLauncher, isSameFolder } from './FactsLauncher'
import type { LaunchCommand, LauncherServices } from './LauncherBase'

/** Settings that make MAME run a script, which may start any program. */
const SCRIPT_OPTION = /^(autoboot_script|autoboot_command|plugin) \S/
/** Folders in which MAME looks for plug-ins, which are scripts, and for further settings. */
const FOLDERS_OPTION = /^(pluginspath|inipath) (.*)/

const OWN_AT_HOME = ['.mame', 'mame', 'Library/Application Support/mame']

export class MameLauncher extends FactsLauncher {
  constructor(services: LauncherServices) {
    super(services, emulatorFacts.mame)
  }

  override programUsesGet(userFile: UserFile | null, userEmulator: LauncherDescriptor) {
    const { path, fileName } = this.resourceLocationsGet(userEmulator).find(({ type }) => type === 'config')!
    const file = join(path, fileName!)
    const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n') : []
    const program = resolve(userEmulator.path, userEmulator.exe)
    const own = ['/usr', '/etc/mame', dirname(program), ...OWN_AT_HOME.map((folder) => join(homedir(), folder))]
    const scripts = lines
      .map((line) => line.trim().replace(/\s+/g, ' '))
      .filter((line) => SCRIPT_OPTION.test(line) || foldersOf(line).some((folder) => isForeign(folder, own)))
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

/** MAME takes quotes off, and replaces `~` and variables of the environment. */
const foldersOf = (line: string) =>
  (FOLDERS_OPTION.exec(line)?.[2] ?? '')
    .replaceAll('"', '')
    .split(';')
    .map((folder) => folder.trim().replace(/^(~|\$HOME|\$\{HOME\})(?=$|[\\/])/, homedir()))

function isForeign(folder: string, own: string[]): boolean {
  if (/\.\.|[$%]/.test(folder)) return true
  return isAbsolute(folder) && !own.some((place) => isSameFolder(place, folder) || isPathBelow(place, folder))
}
