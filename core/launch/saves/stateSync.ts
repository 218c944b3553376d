// Save states of the emulators' own go up when they are newer than the cloud's, and come down when they are missing.
import { existsSync } from 'node:fs'
import { readdir, stat } from 'node:fs/promises'
import { basename, extname } from 'node:path'
import type { UserFile, UserFileState } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import { pathInside } from '../../files/folders/pathInside'
import { loggerGet } from '../../system/LoggerApi'
import type { EmulatorBase } from '../launchers/EmulatorBase'
import type { LauncherServices } from '../launchers/LauncherBase'
import { romNameOf } from './saveSet'
import { stateDownload } from './stateDownload'

const STATES_LIMIT = 10

const log = (text: string) => loggerGet().info(`Cloud-sync: ${text}`)
const timeOf = ({ createdAt }: Pick<UserFileState, 'createdAt'>) => utcTimeRead(createdAt).getTime()
const newestOf = (states: UserFileState[]) => [...states].sort((a, b) => timeOf(b) - timeOf(a))[0]

export async function stateFilesDownload(
  launcher: EmulatorBase,
  { apiVantor }: LauncherServices,
  userFile: UserFile,
): Promise<void> {
  log(`state files download for file: ${basename(userFile.path)}`)
  const folder = launcher.dynamicPathGet('states')?.path
  if (!folder) return
  const answer = await apiVantor.userFileStatesGet({ os: launcher.os, limit: STATES_LIMIT, userFileId: userFile.id })
  const states = apiListOrThrow<UserFileState>(answer, 'Could not list the save states.')
  await Promise.all(
    [...new Set(states.map(({ fileName }) => fileName))].map(async (name) => {
      const path = pathInside(folder, name)
      if (path && !existsSync(path)) await stateDownload(newestOf(states.filter((s) => s.fileName === name))!, path)
    }),
  )
}

export async function stateFilesUpload(launcher: EmulatorBase, services: LauncherServices, userFile: UserFile) {
  log(`state files upload for file: ${userFile.path}`)
  const folder = launcher.dynamicPathGet('states')?.path
  if (!folder) return
  const states = await stateFilesToUpload(launcher, services, folder, userFile)
  if (!states.length) return
  await Promise.all(
    states.map(({ fileName, filePath }) => {
      const thumbPath = launcher.stateFileThumbPathGet(filePath)
      return services.apiVantor.userFileStateCreate({
        systemCode: userFile.systemCode,
        fileId: userFile.id,
        fileName,
        os: launcher.os,
        statePath: filePath,
        thumbPath: thumbPath && existsSync(thumbPath) ? thumbPath : null,
      })
    }),
  )
  log(`uploaded ${states.length} state files`)
  services.apiBase.toastSuccess(`Synced ${states.length} state files`)
}

async function stateFilesToUpload(
  launcher: EmulatorBase,
  { apiVantor }: LauncherServices,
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
        const filePath = `${folder}/${fileName}`
        const localTime = (await stat(filePath)).mtimeMs
        const query = { userFileName: fileName, os: launcher.os, limit: STATES_LIMIT }
        const remote = newestOf(
          apiListOrThrow<UserFileState>(await apiVantor.userFileStatesGet(query), 'Could not list the save states.'),
        )
        // The service tells whole seconds.
        const isNewer = !remote || Math.floor(localTime / 1000) > Math.floor(timeOf(remote) / 1000)
        log(
          remote
            ? `"${fileName}" localTime=${new Date(localTime).toISOString()} remoteTime=${utcTimeRead(remote.createdAt).toISOString()} shouldUpload=${isNewer}`
            : `no existing state for "${fileName}", will upload`,
        )
        return { fileName, filePath, isNewer }
      }),
  )
  return candidates.filter(({ isNewer }) => isNewer)
}
