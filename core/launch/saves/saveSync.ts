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
    latestGet: (others) => latestGet(launcher, services, userFile, others),
    cloudFetch: (cloud, folder) => cloudFetch(launcher, services, userFile, cloud, folder),
  }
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
async function latestGet(
  launcher: EmulatorBase,
  { apiVantor }: LauncherServices,
  userFile: UserFile,
  others: readonly string[],
): Promise<UserFileSave | null> {
  const romName = romNameOf(userFile)
  const isOwn = ({ id, kind, fileName }: UserFileSave) => {
    if (others.includes(id)) return false
    if (launcher.saveFileScope === 'PER_ROM_FOLDER') return kind === 'ZIP'
    return kind === 'ZIP' || !fileName || launcher.isSaveOf(fileName, romName)
  }
  const latest = await apiVantor.userFileSaveLatestGet(userFile.id, 0)
  if (!latest || isOwn(latest)) return latest
  const query = { userFileId: userFile.id, slot: 0, limit: SAVES_LIMIT, page: 1 }
  const answer = await apiVantor.userFileSavesGet(query)
  return apiListOrThrow<UserFileSave>(answer, 'Could not look up the latest save.').find(isOwn) ?? null
}

/** The files of the game in a cloud save. Old archives also hold those of other games, below a folder of any name. */
async function cloudFetch(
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
    if (!path) throw new Error(`it has no usable file name: ${fileName}`)
    await fileDownloadTo(urlSave, path)
    return { folder: incoming, names: [name] }
  }
  const [archive, unpacked] = [join(folder, 'save.zip'), join(folder, 'unpacked')]
  await fileDownloadTo(urlSave, archive)
  await mkdir(unpacked)
  await archives.archiveExtract('saveFilesDownload', archive, unpacked)
  const names = await filesBelow(unpacked)
  if (launcher.saveFileScope === 'PER_ROM_FOLDER') {
    const gameFolder = await launcher.saveFileFolderForUserFileResolve(userFile)
    const own = names.filter((name) => gameFolder && name.startsWith(`${basename(gameFolder)}/`))
    return { folder: unpacked, names: own.length ? own : names }
  }
  for (const name of names)
    if (launcher.isSaveOf(basename(name), romNameOf(userFile)))
      await rename(join(unpacked, name), join(incoming, basename(name)))
  return { folder: incoming, names: await filesBelow(incoming) }
}
