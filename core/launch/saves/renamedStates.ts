// Save states are called after the game's file, as its saves are, and follow it to another name.
import { existsSync } from 'node:fs'
import { copyFile, stat, utimes } from 'node:fs/promises'
import { basename, dirname, extname, join, resolve } from 'node:path'
import type { UserFile } from '../../../common/records'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import type { GameSlot } from './SavePlace'
import { romNameOf, saveSetHash } from './saveSet'

/** How a state of the cloud is called here. The file can have another name on the computer that made it. */
export function stateNameHereGet(fileName: string, userFile: GameSlot['userFile']): string {
  const romName = romNameOf(userFile)
  const hasNameHere = fileName.toLowerCase() === (romName + extname(fileName)).toLowerCase()
  // Without a hash, only the name says that it is the same game.
  return !userFile.fileHash || hasNameHere ? fileName : romName + extname(fileName)
}

/** Copies the states that the player has made in this folder under an earlier name of the game's file. */
export async function renamedStatesFollow(
  launcher: EmulatorBase,
  { exchangeNotes, accounts }: Pick<LauncherServices, 'exchangeNotes' | 'accounts'>,
  userFile: UserFile,
  folder: string,
) {
  for (const [path, { owner, saveId, hash, savedAt }] of exchangeNotes.entriesGet()) {
    const slot = owner?.cloud
    if (!slot || slot.type === 'CARD' || slot.userFile.id !== userFile.id || dirname(resolve(path)) !== resolve(folder))
      continue
    const target = join(folder, romNameOf(userFile) + extname(path))
    const isFormer = basename(path) === romNameOf(slot.userFile) + extname(path) && extname(path)
    if (!isFormer || !accounts.isCurrent(owner!.account) || !existsSync(path) || existsSync(target)) continue
    const isSent = hash === (await hashOf(path))
    await stateCopy(path, target)
    if (isSent && saveId) exchangeNotes.exchanged(target, saveId, await hashOf(target), savedAt)
    const [thumb, thumbTarget] = [path, target].map((state) => launcher.stateFileThumbPathGet(state))
    if (thumb && thumbTarget && existsSync(thumb)) await stateCopy(thumb, thumbTarget)
  }
}

const hashOf = (path: string) => saveSetHash({ folder: dirname(path), names: [basename(path)] })

/** The time tells whether a state is newer than the cloud's. */
async function stateCopy(path: string, target: string) {
  const { atime, mtime } = await stat(path)
  await copyFile(path, target)
  await utimes(target, atime, mtime)
}
