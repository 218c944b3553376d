import { statSync } from 'node:fs'
import { dirname } from 'node:path'
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { EmulatorBase } from './EmulatorBase'
import type { LaunchCommand } from './LauncherBase'

export class ScummVmLauncher extends EmulatorBase {
  /** ScummVM refuses a game's file. It finds out by itself which game lies in a folder. */
  override execArgsGet(userFile: UserFile, userEmulator: LauncherDescriptor): LaunchCommand {
    const { path } = userFile
    const folder = statSync(path, { throwIfNoEntry: false })?.isDirectory() ? path : dirname(path)
    const command = super.execArgsGet(userFile, userEmulator) as LaunchCommand
    return { ...command, clFlags: ['-f', '--auto-detect'], clArgs: ['-p', folder] }
  }
}
