// Save states are called after the game's file, as its saves are, and follow it to another name.
import { existsSync } from 'node:fs'
import { copyFile, stat, utimes } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import type { UserFile } from '../../../common/records'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { GameSlot } from './SavePlace'
import { romNameOf } from './saveSet'

/** How a state of the cloud is called here. The file can have another name on the computer that made it. */
export function stateNameHereGet(fileName: string, userFile: GameSlot['userFile']): string {
  const romName = romNameOf(userFile)
  const hasNameHere = fileName.toLowerCase() === (romName + extname(fileName)).toLowerCase()
  // Without a hash, only the name says that it is the same game.
  return !userFile.fileHash || hasNameHere ? fileName : romName + extname(fileName)
}

/** Copies the states that the player has made in this folder under an earlier name of the game's file. */
export async function renamedStatesFollow(launcher: EmulatorBase, userFile: UserFile, paths: string[]) {
  for (const path of paths) {
    const target = join(dirname(path), romNameOf(userFile) + extname(path))
    if (!existsSync(path) || existsSync(target)) continue
    await stateCopy(path, target)
    const [thumb, thumbTarget] = [path, target].map((state) => launcher.stateFileThumbPathGet(state))
    if (thumb && thumbTarget && existsSync(thumb)) await stateCopy(thumb, thumbTarget)
  }
}

/** The time tells whether a state is newer than the cloud's. */
async function stateCopy(path: string, target: string) {
  const { atime, mtime } = await stat(path)
  await copyFile(path, target)
  await utimes(target, atime, mtime)
}
