// A game's save follows the player: before play the newest one comes from the cloud, after play this computer's goes up.
// Progress is never replaced by something older. Changed only here, the local save stays and goes up; changed only in the
// cloud, or missing here, the cloud's comes; changed on both sides, the cloud's comes and the local one is kept as a copy.
import { copyFile, mkdir, mkdtemp, rename, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, dirname, join } from 'node:path'
import { promisify } from 'node:util'
import type { UserFile, UserFileSave } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { fileDownloadTo } from '../../files/fileDownload'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { filesBelow, isSaveOf, romNameOf, type SaveSet, saveSetCopy, saveSetFind, saveSetHash } from './saveSet'

const keyOf = ({ id }: UserFile) => `file:${id}`
const sendFailureLog = (error: Error) => loggerGet().warn(`[SaveSync] a save could not be sent: ${error.message}`)
const log = (text: string) => loggerGet().info(`[SaveSync] ${text}`)

/** The computer's own save stays and the game starts with it whenever the cloud cannot be asked. */
export async function saveFilesDownload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  const local = await saveSetFind(launcher, userFile)
  if (!local) return
  const { apiVantor, exchangeNotes } = services
  const cloud = await apiVantor.userFileSaveLatestGet(userFile.id, 0).catch((error: Error) => {
    log(`the cloud save of ${basename(userFile.path)} is out of reach: ${error.message}`)
    return undefined
  })
  if (cloud === undefined) return
  const note = exchangeNotes.noteGet(keyOf(userFile))
  const hash = local.names.length ? await saveSetHash(local) : null
  const isChangedHere = hash !== null && hash !== note.hash
  if (!cloud?.urlSave || (cloud.id === note.saveId && hash !== null)) {
    if (isChangedHere) await saveSetSend(launcher, services, userFile, local, hash).catch(sendFailureLog)
    return
  }
  await temporaryFolderUse(async (folder) => {
    const incoming = await cloudSaveFetch(launcher, services, userFile, cloud, folder).catch((error: Error) => {
      loggerGet().warn(`[SaveSync] the cloud save of ${basename(userFile.path)} did not arrive: ${error.message}`)
      // Nothing is lost: what the player saves now does not go up before the cloud's save has been here.
      services.apiBase.toastError('Your cloud save could not be loaded. It stays in the cloud.')
      return null
    })
    if (!incoming) return
    if (!incoming.names.length) return log(`the cloud save of ${basename(userFile.path)} holds no file of the game`)
    const incomingHash = await saveSetHash(incoming)
    // The newest cloud save came from this computer, which has gone on since: only the answer to the upload was lost.
    if (hash !== null && hash !== incomingHash && note.sent?.includes(incomingHash)) {
      exchangeNotes.exchanged(keyOf(userFile), cloud.id, incomingHash)
      return saveSetSend(launcher, services, userFile, local, hash).catch(sendFailureLog)
    }
    if (hash !== incomingHash) {
      if (isChangedHere) await localSaveKeep(services, userFile, local)
      await saveSetReplace(incoming, local.folder)
      log(`took the cloud save of ${basename(userFile.path)}`)
    }
    const after = await saveSetFind(launcher, userFile)
    if (after?.names.length) exchangeNotes.exchanged(keyOf(userFile), cloud.id, await saveSetHash(after))
  })
}

export async function saveFilesUpload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  const local = await saveSetFind(launcher, userFile)
  if (!local?.names.length) return
  const { apiVantor, exchangeNotes } = services
  const note = exchangeNotes.noteGet(keyOf(userFile))
  const hash = await saveSetHash(local)
  if (hash === note.hash) return
  const cloud = await apiVantor.userFileSaveLatestGet(userFile.id, 0)
  // Another computer has saved since this game was started, or the cloud was out of reach then. The next launch takes that
  // save and keeps a copy of this one; sent now, this one would take its place.
  if (cloud && cloud.id !== note.saveId) return log(`the cloud has a newer save of ${basename(userFile.path)}`)
  await saveSetSend(launcher, services, userFile, local, hash)
}

/** What cannot be sent stays here and goes up with the next launch. */
async function saveSetSend(
  launcher: EmulatorBase,
  { apiVantor, archives, exchangeNotes }: LauncherServices,
  userFile: UserFile,
  local: SaveSet,
  hash: string,
) {
  exchangeNotes.uploadBegins(keyOf(userFile), hash)
  await temporaryFolderUse(async (folder) => {
    const isOneFile = launcher.saveFileScope === 'PER_ROM_FILE' && local.names.length === 1
    const copies = join(folder, isOneFile ? 'files' : 'saves')
    // The emulator may still write, or the player start the game again: what is sent is what the hash was made of.
    await saveSetCopy(local, copies)
    if ((await saveSetHash({ folder: copies, names: local.names })) !== hash) return
    const [first = ''] = local.names
    const isFolder = launcher.saveFileScope === 'PER_ROM_FOLDER'
    const archiveName = `${isFolder ? first.split('/')[0] : romNameOf(userFile)}.zip`
    const savePath = isOneFile ? join(copies, first) : join(folder, archiveName)
    if (!isOneFile) {
      const source = isFolder ? join(copies, first.split('/')[0]!) : copies
      await promisify(archives.pack7z.bind(archives))(source, savePath)
    }
    const answer = await apiVantor.userFileSaveCreate({
      userFileId: userFile.id,
      userGameId: userFile.gameId,
      systemCode: userFile.systemCode,
      slot: 0,
      kind: isOneFile ? 'RAW' : 'ZIP',
      fileName: isOneFile ? first : archiveName,
      savePath,
    })
    if (isServiceFailure(answer) || !answer?.id) {
      return loggerGet().warn(`[SaveSync] the save of ${basename(userFile.path)} was not taken and goes up later`)
    }
    exchangeNotes.exchanged(keyOf(userFile), answer.id, hash)
    log(`sent the save of ${basename(userFile.path)}`)
  })
}

/** The files of the game in a cloud save. Old archives also hold those of other games, below a folder of any name. */
async function cloudSaveFetch(
  launcher: EmulatorBase,
  { archives }: LauncherServices,
  userFile: UserFile,
  { urlSave, kind, fileName }: UserFileSave,
  folder: string,
): Promise<SaveSet> {
  const incoming = join(folder, 'incoming')
  await mkdir(incoming)
  if (kind !== 'ZIP') {
    const name = basename((fileName || `${romNameOf(userFile)}.sav`).replaceAll('\\', '/'))
    const path = pathInside(incoming, name)
    if (!path) throw new Error(`The cloud save has no usable file name: ${fileName}`)
    await fileDownloadTo(urlSave, path)
    return { folder: incoming, names: [name] }
  }
  const [archive, unpacked] = [join(folder, 'save.zip'), join(folder, 'unpacked')]
  await fileDownloadTo(urlSave, archive)
  await mkdir(unpacked)
  await archives.archiveExtract('saveFilesDownload', archive, unpacked)
  const names = await filesBelow(unpacked)
  if (launcher.saveFileScope === 'PER_ROM_FOLDER') return { folder: unpacked, names }
  const romName = romNameOf(userFile)
  for (const name of names)
    if (isSaveOf(basename(name), romName, launcher.saveFileExtensionsGet()))
      await rename(join(unpacked, name), join(incoming, basename(name)))
  return { folder: incoming, names: await filesBelow(incoming) }
}

/** Each file is complete at every moment, so that an end of the program in between leaves no half save. */
async function saveSetReplace({ folder, names }: SaveSet, target: string) {
  for (const name of names) {
    const path = join(target, name)
    await mkdir(dirname(path), { recursive: true })
    await copyFile(join(folder, name), `${path}.part`)
    await rename(`${path}.part`, path)
  }
}

async function localSaveKeep({ userDataFolder }: LauncherServices, userFile: UserFile, local: SaveSet) {
  const time = new Date().toISOString().replace(/[:.]/g, '-')
  const folder = join(userDataFolder, 'kept-saves', userFile.systemCode, romNameOf(userFile), time)
  await saveSetCopy(local, folder)
  log(`the save was changed here and on another computer; this computer's is kept in ${folder}`)
}

async function temporaryFolderUse(use: (folder: string) => Promise<void>) {
  const parent = join(tmpdir(), 'vantor', 'save-file-sync')
  await mkdir(parent, { recursive: true })
  const folder = await mkdtemp(join(parent, 'save-'))
  try {
    await use(folder)
  } finally {
    await rm(folder, { recursive: true, force: true })
  }
}
