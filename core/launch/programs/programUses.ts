// What a launch starts, as texts that the player can read: paths of programs and cores, and the options they are given.
import { resolve } from 'node:path'
import type { EmulatorCommands } from '../../../common/records'
import { argsNormalize } from '../launchers/commandArguments'

type FolderPurpose = 'cores' | 'saves' | 'settings' | 'BIOS files'

/** A folder, and what it is used for. */
export const folderUse = (purpose: FolderPurpose, folder: string) => `${purpose} in ${resolve(folder)}`

export function folderUseRead(use: string) {
  const [, purpose, folder] = /^(cores|saves|settings|BIOS files) in (.*)$/s.exec(use) ?? []
  return purpose && folder ? { purpose: purpose as FolderPurpose, folder } : null
}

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
