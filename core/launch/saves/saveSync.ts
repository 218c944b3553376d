// The saves of one game, which lie in files named after the game file or in a folder of their own.
import { mkdir, rename } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { promisify } from 'node:util'
import type { UserFile, UserFileSave } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { fileDownloadTo } from '../../files/fileDownload'
import { pathInside } from '../../files/folders/pathInside'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { type SaveTarget, saveExchangeAfter, saveExchangeBefore } from './saveExchange'
import { filesBelow, romNameOf, type SaveSet, saveSetFind } from './saveSet'

export const saveFilesDownload = (launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) =>
  saveExchangeBefore(targetOf(launcher, services, userFile), services)

export async function saveFilesUpload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  await saveExchangeAfter(targetOf(launcher, services, userFile), services)
}

function targetOf(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile): SaveTarget<UserFileSave> {
  return {
    ...gameSaveTarget(services, userFile, { isFolder: launcher.saveFileScope === 'PER_ROM_FOLDER' }),
    localFind: () => saveSetFind(launcher, userFile),
    latestGet: (others) => latestGet(services, userFile, others, (save) => isReadableBy(launcher, userFile, save)),
    cloudFetch: (cloud, folder) => cloudFetch(launcher, services, userFile, cloud, folder),
  }
}

function isReadableBy(launcher: EmulatorBase, userFile: UserFile, { kind, fileName }: UserFileSave): boolean {
  if (launcher.saveFileScope === 'PER_ROM_FOLDER') return kind === 'ZIP'
  return kind === 'ZIP' || !fileName || launcher.isSaveOf(fileName, romNameOf(userFile))
}

/** What is the same for every emulator. */
export function gameSaveTarget(
  { apiVantor, archives }: LauncherServices,
  userFile: UserFile,
  { isFolder, isImported }: { isFolder: boolean; isImported?: boolean },
): Omit<SaveTarget<UserFileSave>, 'localFind'> {
  return {
    key: romNameOf(userFile),
    name: basename(userFile.path),
    keptFolder: join(userFile.systemCode, romNameOf(userFile)),
    latestGet: () => apiVantor.userFileSaveLatestGet(userFile.id, 0),
    cloudFetch: () => Promise.reject(new Error('Only a launch takes saves from the cloud')),
    async send({ folder: copies, names }, folder) {
      const [first = ''] = names
      const gameFolder = isFolder ? first.split('/')[0]! : null
      const isOneFile = !gameFolder && names.length === 1
      const fileName = isOneFile ? first : `${gameFolder ?? romNameOf(userFile)}.zip`
      const savePath = join(isOneFile ? copies : folder, fileName)
      if (!isOneFile)
        await promisify(archives.pack7z.bind(archives))(gameFolder ? join(copies, gameFolder) : copies, savePath)
      return apiVantor.userFileSaveCreate({
        userFileId: userFile.id,
        userGameId: userFile.gameId,
        systemCode: userFile.systemCode,
        slot: 0,
        kind: isOneFile ? 'RAW' : 'ZIP',
        fileName,
        savePath,
        importedFromScan: isImported,
      })
    },
  }
}

const SAVES_LIMIT = 50

/** The newest cloud save that the emulator can read: the player may play the game with several ones. */
export async function latestGet(
  { apiVantor }: LauncherServices,
  userFile: UserFile,
  others: readonly string[],
  isReadable: (save: UserFileSave) => boolean,
): Promise<UserFileSave | null> {
  const isOwn = (save: UserFileSave) => !others.includes(save.id) && isReadable(save)
  const latest = await apiVantor.userFileSaveLatestGet(userFile.id, 0)
  if (!latest || isOwn(latest)) return latest
  const query = { userFileId: userFile.id, slot: 0, limit: SAVES_LIMIT, page: 1 }
  const answer = await apiVantor.userFileSavesGet(query)
  return apiListOrThrow<UserFileSave>(answer, 'Could not look up the latest save.').find(isOwn) ?? null
}

/** The files of the game in a cloud save. Old archives also hold those of other games, below a folder of any name. */
async function cloudFetch(
  launcher: EmulatorBase,
  services: LauncherServices,
  userFile: UserFile,
  cloud: UserFileSave,
  folder: string,
): Promise<SaveSet> {
  const all = await cloudFilesGet(services, userFile, cloud, folder)
  if (cloud.kind !== 'ZIP') return all
  if (launcher.saveFileScope === 'PER_ROM_FOLDER') {
    const gameFolder = await launcher.saveFileFolderForUserFileResolve(userFile)
    const own = all.names.filter((name) => gameFolder && name.startsWith(`${basename(gameFolder)}/`))
    return { ...all, names: own.length ? own : all.names }
  }
  return filesPick(all, folder, (name) => launcher.isSaveOf(name, romNameOf(userFile)))
}

/** All files of a cloud save, as they were sent. */
export async function cloudFilesGet(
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
    if (!path) throw new Error(`it has no usable file name: ${fileName}`)
    await fileDownloadTo(urlSave, path)
    return { folder: incoming, names: [name] }
  }
  const archive = join(folder, 'save.zip')
  await fileDownloadTo(urlSave, archive)
  await archives.archiveExtract('saveFilesDownload', archive, incoming)
  return { folder: incoming, names: await filesBelow(incoming) }
}

/** The files with the wanted names, without the folders in which they lay. */
export async function filesPick(all: SaveSet, folder: string, isWanted: (name: string) => boolean): Promise<SaveSet> {
  const picked = join(folder, 'picked')
  await mkdir(picked)
  for (const name of all.names)
    if (isWanted(basename(name))) await rename(join(all.folder, name), join(picked, basename(name)))
  return { folder: picked, names: await filesBelow(picked) }
}
