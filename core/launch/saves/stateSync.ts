// Save states of the emulators' own go up when they are newer than the cloud's, and come down when they are missing.
import { existsSync } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import type { UserFile, UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { fileDownloadTo } from '../../files/fileDownload'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { romNameOf, saveSetHash } from './saveSet'
import { STATES_LIMIT, stateDownload } from './stateDownload'

const log = (text: string) => loggerGet().info(`Cloud-sync: ${text}`)
const timeOf = ({ createdAt }: Pick<UserFileState, 'createdAt'>) => utcTimeRead(createdAt).getTime()
const newestOf = (states: UserFileState[]) => [...states].sort((a, b) => timeOf(b) - timeOf(a))[0]
/** The service tells whole seconds. */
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
  const query = { os: launcher.os, limit: STATES_LIMIT, userFileId: userFile.id }
  const answer = await services.apiVantor.userFileStatesGet(query)
  const states = apiListOrThrow<UserFileState>(answer, 'Could not list the save states.')
  await Promise.all(
    [...new Set(states.map(({ fileName }) => fileName))].map(async (name) => {
      const path = pathInside(folder, name)
      if (path) await stateEnsure(launcher, services, newestOf(states.filter((s) => s.fileName === name))!, path)
    }),
  )
}

/** A state that is here stays. One that is no newer than the cloud's counts as exchanged, and so does one that comes. */
async function stateEnsure(
  launcher: EmulatorBase,
  { exchangeNotes }: LauncherServices,
  remote: UserFileState,
  path: string,
) {
  if (!existsSync(path)) await stateDownload(remote, path)
  const localSecond = secondOf((await stat(path)).mtimeMs)
  const remoteSecond = secondOf(timeOf(remote))
  if (localSecond === remoteSecond || (localSecond < remoteSecond && !exchangeNotes.noteGet(path).hash))
    exchangeNotes.exchanged(path, remote.id, await hashOf(path))
  const thumbPath = launcher.stateFileThumbPathGet(path)
  if (!remote.urlThumb || !thumbPath || localSecond !== remoteSecond || existsSync(thumbPath)) return
  await fileDownloadTo(remote.urlThumb, thumbPath).catch((error: Error) => log(`no picture: ${error.message}`))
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
      const { id } = await services.apiVantor.userFileStateCreate({
        systemCode: userFile.systemCode,
        fileId: userFile.id,
        fileName,
        os: launcher.os,
        statePath: filePath,
        thumbPath: thumbPath && existsSync(thumbPath) ? thumbPath : null,
      })
      services.exchangeNotes.exchanged(filePath, id, hash)
    }),
  )
  log(`uploaded ${states.length} state files`)
  services.apiBase.toastSuccess(`Synced ${states.length} state files`)
}

/**
 * Those that changed since they were last exchanged. Times alone would not tell: this computer's clock may be wrong, and
 * they count only for a state that was never exchanged.
 */
async function stateFilesToUpload(
  launcher: EmulatorBase,
  { apiVantor, exchangeNotes }: LauncherServices,
  folder: string,
  userFile: UserFile,
) {
  const romName = romNameOf(userFile)
  log(`checking state files for: ${romName}`)
  const extensions = launcher.stateFileExtensionsGet()
  const names = existsSync(folder) ? await readdir(folder) : []
  const candidates = await Promise.all(
    names
      .filter((name) => name.startsWith(`${romName}.`) && extensions.includes(extname(name)))
      .map(async (fileName) => {
        const filePath = join(folder, fileName)
        const hash = await hashOf(filePath)
        const noted = exchangeNotes.noteGet(filePath).hash
        const localTime = (await stat(filePath)).mtimeMs
        const query = { userFileName: fileName, os: launcher.os, limit: STATES_LIMIT }
        const remote = newestOf(
          apiListOrThrow<UserFileState>(await apiVantor.userFileStatesGet(query), 'Could not list the save states.'),
        )
        const isNewer = !remote || (noted ? hash !== noted : secondOf(localTime) > secondOf(timeOf(remote)))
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
