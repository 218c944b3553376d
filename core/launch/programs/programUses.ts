// What a launch starts, as texts that the player can read: paths of programs and cores, and the options they are given.
import { basename, resolve } from 'node:path'
import type { SavedPrograms } from '../../../common/channel/emulator'
import type { EmulatorCommands } from '../../../common/records'
import { argsNormalize } from '../launchers/commandArguments'

/** Cores that the player keeps in a folder of his own choice. */
export const coreFolderUse = (folder: string) => `cores in ${resolve(folder)}`

const SAVES = 'saves in '
/** Whole folders are read and written there. Who allows a folder, allows those below it. */
export const saveFolderUse = (folder: string) => SAVES + resolve(folder)
export const saveFolderOf = (use: string) => (use.startsWith(SAVES) ? use.slice(SAVES.length) : null)

/** The launch options of a PC game or of the command file that a core runs in place of a game. */
export function launchOptionUses(commands: EmulatorCommands | null | undefined): string[] {
  const { args, cwd, preLaunch } = commands?.nativePc ?? {}
  const options = (values: unknown) => {
    const text = argsNormalize(values).join(' ')
    return text ? [`options: ${text}`] : []
  }
  const folder = (path: string | undefined) => (path?.trim() ? [`in the folder: ${resolve(path.trim())}`] : [])
  return [
    ...options(args),
    ...folder(cwd),
    ...(preLaunch?.command?.trim()
      ? [resolve(preLaunch.command.trim()), ...options(preLaunch.args), ...folder(preLaunch.cwd)]
      : []),
    ...(commands?.cmdFile ? [`command file: ${commands.cmdFile}`] : []),
  ]
}

/** The programs and options that a saved form names. A file dialog never gives a program name with a folder in it. */
export function savedProgramUses({ emulator, commands = [] }: SavedPrograms): string[] {
  const { path, exe, pathCores, pathData, pathSaves } = emulator ?? {}
  return [
    ...(path && exe && basename(exe) === exe ? [resolve(path, exe)] : []),
    ...(pathCores ? [coreFolderUse(pathCores)] : []),
    ...[pathData, pathSaves].flatMap((folder) => (folder ? [saveFolderUse(folder)] : [])),
    ...commands.flatMap(launchOptionUses),
  ]
}
