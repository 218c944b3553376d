// Exchanges the save states that emulators write themselves. A state is uploaded when it has changed on this computer,
// and downloaded when it is missing or another computer has uploaded a newer one.
import { existsSync } from 'node:fs'
import { copyFile, mkdir, readdir, stat } from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import type { UserFile, UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { fileDownloadTo } from '../../files/fileDownload'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import type { ExchangeNote } from './ExchangeNotes'
import { isStateFileName } from './isStateFileName'
import { renamedStatesFollow, stateNameHereGet } from './renamedStates'
import { romNameOf, saveSetHash } from './saveSet'
import { STATES_LIMIT, stateDownload } from './stateDownload'

const log = (text: string) => loggerGet().info(`Cloud-sync: ${text}`)
const timeOf = ({ createdAt }: Pick<UserFileState, 'createdAt'>) => utcTimeRead(createdAt).getTime()
const newestOf = (states: UserFileState[]) => [...states].sort((a, b) => timeOf(b) - timeOf(a))[0]
/** The service's times have no milliseconds. */
const secondOf = (timeMs: number) => Math.floor(timeMs / 1000)
const hashOf = (path: string) => saveSetHash({ folder: dirname(path), names: [basename(path)] })

export async function stateFilesDownload(
  launcher: EmulatorBase,
  services: LauncherServices,
  userFile: UserFile,
): Promise<void> {
  log(`state files download for file: ${basename(userFile.path)}`)
  const folder = launcher.dynamicPathGet('states')?.path
  if (!folder) return
  await renamedStatesFollow(launcher, services, userFile, folder)
  const query = { os: launcher.os, limit: STATES_LIMIT, userFileId: userFile.id }
  const answer = await services.apiVantor.userFileStatesGet(query)
  const extensions = launcher.stateFileExtensionsGet()
  const states = apiListOrThrow<UserFileState>(answer, 'Could not list the save states.').filter(({ fileName }) =>
    isStateFileName(fileName, extensions),
  )
  const names = await services.saves.ownFilesPick([...new Set(states.map(({ fileName }) => fileName))], userFile)
  const nameHereOf = (name: string) => stateNameHereGet(name, userFile)
  const results = await Promise.allSettled(
    [...new Set(names.map(nameHereOf))].map(async (name) => {
      const path = pathInside(folder, name)
      const sameName = states.filter(({ fileName }) => names.includes(fileName) && nameHereOf(fileName) === name)
      if (path) await stateEnsure(launcher, services, userFile, sameName, path)
    }),
  )
  for (const result of results)
    if (result.status === 'rejected') log(`a state was not fetched: ${result.reason?.message}`)
  await ownerNote(launcher, services, userFile, folder)
}

/**
 * Downloads a state that is missing. An existing one is replaced when it has not changed since the last exchange and
 * the cloud's is newer, or when another player of this computer made it.
 */
async function stateEnsure(
  launcher: EmulatorBase,
  services: LauncherServices,
  userFile: UserFile,
  states: UserFileState[],
  path: string,
) {
  const { exchangeNotes, accounts } = services
  const newest = newestOf(states)!
  const note = exchangeNotes.noteGet(path)
  const isOther = note.owner !== undefined && !accounts.isCurrent(note.owner.account)
  if (!existsSync(path)) await stateDownload(newest, path)
  else if (isOther || (isLater(newest, note, states) && (await hashOf(path)) === note.hash)) {
    await replacedKeep(services, userFile, path)
    await stateDownload(newest, path)
  }
  const localSecond = secondOf((await stat(path)).mtimeMs)
  const remoteSecond = secondOf(timeOf(newest))
  if (localSecond === remoteSecond || (localSecond < remoteSecond && !note.hash))
    exchangeNotes.exchanged(path, newest.id, await hashOf(path), newest.createdAt)
  const thumbPath = launcher.stateFileThumbPathGet(path)
  if (!newest.urlThumb || !thumbPath || localSecond !== remoteSecond || existsSync(thumbPath)) return
  await fileDownloadTo(newest.urlThumb, thumbPath).catch((error: Error) => log(`no picture: ${error.message}`))
}

/** Compares only times of the service, because this computer's clock may be wrong. */
function isLater(newest: UserFileState, { saveId, savedAt }: ExchangeNote, states: UserFileState[]): boolean {
  if (!saveId || newest.id === saveId) return false
  const known = states.find(({ id }) => id === saveId)?.createdAt ?? savedAt
  return known !== undefined && timeOf(newest) >= utcTimeRead(known).getTime()
}

/**
 * Keeps a copy, because another core may have made the new state. One copy is enough: the cloud has all earlier states.
 */
async function replacedKeep({ userDataFolder }: LauncherServices, userFile: UserFile, path: string) {
  const folder = join(userDataFolder, 'kept-saves', userFile.systemCode, romNameOf(userFile), 'states')
  await mkdir(folder, { recursive: true })
  await copyFile(path, join(folder, basename(path)))
}

/**
 * Notes the player as the owner of all states of this game, so that the next player does not upload them as his own.
 */
async function ownerNote(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile, folder: string) {
  const { exchangeNotes, accounts } = services
  const account = accounts.currentGet()
  if (!account) return
  const { id, gameId, systemCode, path: gamePath } = userFile
  const owner = { account, cloud: { type: 'GAME', userFile: { id, gameId, systemCode, path: gamePath } } } as const
  for (const name of await stateNamesGet(launcher, services, userFile, folder)) {
    const path = join(folder, name)
    const before = exchangeNotes.noteGet(path).owner
    if (before && !accounts.isCurrent(before.account)) exchangeNotes.ownerChange(path, owner)
    else exchangeNotes.ownerSet(path, owner)
  }
}

async function stateNamesGet(launcher: EmulatorBase, { saves }: LauncherServices, userFile: UserFile, folder: string) {
  const romName = romNameOf(userFile)
  const extensions = launcher.stateFileExtensionsGet()
  const names = existsSync(folder) ? await readdir(folder) : []
  return saves.ownFilesPick(
    names.filter((name) => name.startsWith(`${romName}.`) && isStateFileName(name, extensions)),
    userFile,
  )
}

export async function stateFilesUpload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  log(`state files upload for file: ${userFile.path}`)
  const folder = launcher.dynamicPathGet('states')?.path
  if (!folder) return
  const states = await stateFilesToUpload(launcher, services, folder, userFile)
  if (!states.length) return
  await Promise.all(
    states.map(async ({ fileName, filePath, hash }) => {
      const thumbPath = launcher.stateFileThumbPathGet(filePath)
      const { id, createdAt } = await services.apiVantor.userFileStateCreate({
        systemCode: userFile.systemCode,
        fileId: userFile.id,
        fileName,
        os: launcher.os,
        statePath: filePath,
        thumbPath: thumbPath && existsSync(thumbPath) ? thumbPath : null,
      })
      services.exchangeNotes.exchanged(filePath, id, hash, createdAt)
    }),
  )
  log(`uploaded ${states.length} state files`)
  services.apiBase.toastSuccess(`Synced ${states.length} state files`)
}

/**
 * The states that have changed since the last exchange. Times are compared only for a state that was never exchanged,
 * because this computer's clock may be wrong.
 */
async function stateFilesToUpload(
  launcher: EmulatorBase,
  services: LauncherServices,
  folder: string,
  userFile: UserFile,
) {
  const { apiVantor, exchangeNotes } = services
  log(`checking state files for: ${romNameOf(userFile)}`)
  const candidates = await Promise.all(
    (await stateNamesGet(launcher, services, userFile, folder)).map(async (fileName) => {
      const filePath = join(folder, fileName)
      const hash = await hashOf(filePath)
      const { hash: noted, isInherited } = exchangeNotes.noteGet(filePath)
      const localTime = (await stat(filePath)).mtimeMs
      const query = { userFileName: fileName, os: launcher.os, limit: STATES_LIMIT }
      const remote = newestOf(
        apiListOrThrow<UserFileState>(await apiVantor.userFileStatesGet(query), 'Could not list the save states.'),
      )
      const isChanged = noted ? hash !== noted : !remote || secondOf(localTime) > secondOf(timeOf(remote))
      // A state that was deleted from the cloud is uploaded again, but not one of another player.
      const isNewer = isChanged || (!remote && !isInherited)
      log(
        remote
          ? `"${fileName}" localTime=${new Date(localTime).toISOString()} remoteTime=${utcTimeRead(remote.createdAt).toISOString()} shouldUpload=${isNewer}`
          : `no existing state for "${fileName}", will upload`,
      )
      return { fileName, filePath, hash, isNewer }
    }),
  )
  return candidates.filter(({ isNewer }) => isNewer)
}
