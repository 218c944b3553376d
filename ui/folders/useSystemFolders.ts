import { useEffect, useMemo } from 'react'
import { JobType, type SystemCodeType } from '../../common/enumerations'
import type { Id, Job, JobToast, UserFolder } from '../../common/records'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import { toastError } from '../kit/AppToasts'
import { SCAN_JOBS } from '../state/jobs/scanJobs'
import { keyedLoaderCreate } from '../state/loader/keyedLoader'
import { useLoadedAll } from '../state/loader/useLoaded'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import type { SystemFolders } from './systemFolderRows'

/** Jobs that change the library folders or the number of their files. */
const folderJobTypes = new Set<JobType>([...SCAN_JOBS, JobType.FOLDER_REMOVE])

/** The page reports the end of these jobs itself, so the queue raises no toasts for them. */
export const TOASTS_OF_PAGE: JobToast = { success: false, failed: false }

interface FoldersListed {
  /** The service lists a folder until the job that removes it has run. */
  folders: UserFolder[]
  /** Folders with a queued removal, which the page no longer shows. */
  removalIds: ReadonlySet<Id>
}

const foldersLoader = keyedLoaderCreate(
  '[GameFoldersPage] The folders could not be loaded',
  async (systemCode: SystemCodeType): Promise<FoldersListed> => {
    const { data } = serviceContentOrThrow(await ipc.apiVantor.userFoldersGet({ systemCode }))
    // Asked after the list. If a removal ends in between, its `jobCompleted` event starts a newer load that corrects
    // this one.
    const { jobs } = await ipc.apiJobQueue.queueInfo()
    const removals = jobs.filter(({ type }) => type === JobType.FOLDER_REMOVE)
    return { folders: data, removalIds: new Set(removals.flatMap(({ options }) => options?.folderId ?? [])) }
  },
)

const foldersShown = ({ folders, removalIds }: FoldersListed) => folders.filter(({ id }) => !removalIds.has(id))

/** Reloads the folders of a system after a change. The loader logs a failure, and the page shows it. */
export async function foldersReload(systemCode: SystemCodeType): Promise<void> {
  await foldersLoader.load(systemCode, { force: true }).catch(() => undefined)
}

/**
 * Queues the removal of a folder, which the page then no longer lists. Returns how many folders the system has left.
 */
export async function folderRemove(systemCode: SystemCodeType, folderId: Id): Promise<number> {
  const job = { systemCode, options: { folderId }, toast: TOASTS_OF_PAGE }
  await ipc.apiJobQueue.jobAdd({ type: JobType.FOLDER_REMOVE, ...job })
  const { value } = foldersLoader.stateGet(systemCode)
  if (!value) return 0
  const left = { ...value, removalIds: new Set(value.removalIds).add(folderId) }
  foldersLoader.valueSet(systemCode, left)
  // The removal job may have failed before `removalIds` held the folder.
  void foldersReload(systemCode)
  return foldersShown(left).length
}

/** Returns why a path cannot be added to the system's folders now, if it cannot. */
export async function pathRefusalGet(systemCode: SystemCodeType, path: string): Promise<string | undefined> {
  const { folders, removalIds } = await foldersLoader.load(systemCode)
  const folder = folders.find((other) => other.path === path)
  // The service would return the old record for this path, and the queued removal would delete it.
  if (folder && removalIds.has(folder.id)) return `Folder is still being removed: ${path}`
  return folder && `Folder already added: ${path}`
}

/** The folders of all playable systems, reloaded whenever a job changes them. */
export function useSystemFolders(systems: SystemWithAvailability[]) {
  const systemCodes = useMemo(() => systems.filter(({ isAvailable }) => isAvailable).map(({ code }) => code), [systems])
  const { states, retry } = useLoadedAll(foldersLoader, systemCodes)

  useEffect(() => {
    const onJobEnded = ({ type, systemCode }: Job) => {
      if (systemCode && folderJobTypes.has(type)) void foldersReload(systemCode)
    }
    const onJobFailed = (job: Job, message?: string) => {
      onJobEnded(job)
      if (!folderJobTypes.has(job.type) || job.toast?.failed !== false) return
      toastError(message ? `${job.titleFailed}: ${message}` : job.titleFailed)
    }
    const completedEnd = ipc.apiJobQueue.onJobCompleted(onJobEnded)
    const failedEnd = ipc.apiJobQueue.onJobFailed(onJobFailed)
    return () => {
      completedEnd()
      failedEnd()
    }
  }, [])

  const systemFolders = useMemo<SystemFolders>(
    () =>
      Object.fromEntries(
        states.map(({ value, error }, at) => [
          systemCodes[at],
          value ? foldersShown(value) : error === undefined ? undefined : null,
        ]),
      ),
    [states, systemCodes],
  )
  const hasFailed = Object.values(systemFolders).includes(null)
  return { systemFolders, hasFailed, retry }
}
