import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import { JobType, type SystemCodeType } from '../../common/enumerations'
import type { Id, Job, JobToast, UserFolder } from '../../common/records'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import { toastError } from '../kit/AppToasts'
import { useAppApiStatus } from '../state/connection/AppApiStatusProvider'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import type { SystemFolders } from './systemFolderRows'

/** The jobs that change folders or the number of their files. */
const folderJobTypes = new Set<JobType>([JobType.SYSTEM_GAMES_SCAN, JobType.SYSTEM_GAMES_MATCH, JobType.FOLDER_REMOVE])

/** Of jobs that the queue keeps quiet about, because this page tells how they end. */
export const TOASTS_OF_PAGE: JobToast = { success: false, failed: false }

interface FoldersHeld {
  /** As the service lists them: a folder stays there until the job that removes it has run. */
  listed: SystemFolders
  /** The folders that the player has removed, until a newer list tells what became of them. */
  leavingIds: ReadonlySet<Id>
}

/** The folders of every system that the player can play, kept up to date with the jobs that change them. */
export function useSystemFolders(systems: SystemWithAvailability[]) {
  const { apiIsOnline } = useAppApiStatus()
  const [held, setHeld] = useState<FoldersHeld>({ listed: {}, leavingIds: new Set() })
  const latest = useRef(held)
  const loadCount = useRef(0)
  const latestLoads = useRef(new Map<SystemCodeType, number>())

  const heldChange = useCallback((changes: SystemFolders, leavingIds = latest.current.leavingIds) => {
    latest.current = { listed: { ...latest.current.listed, ...changes }, leavingIds }
    setHeld(latest.current)
  }, [])

  const foldersLoad = useCallback(
    async (systemCodes: SystemCodeType[]) => {
      const number = ++loadCount.current
      for (const code of systemCodes) latestLoads.current.set(code, number)
      // A list that failed is under way again.
      const failed = systemCodes.filter((code) => latest.current.listed[code] === null)
      heldChange(Object.fromEntries(failed.map((code) => [code, undefined])))
      const lists = await Promise.all(systemCodes.map(foldersGet))
      // Asked after the lists: a removal that has ended by now has begun a newer load.
      const removalIds = await removalIdsGet()
      const leavingIds = new Set([...latest.current.leavingIds, ...removalIds])
      const changes: SystemFolders = {}
      for (const [at, code] of systemCodes.entries()) {
        if (latestLoads.current.get(code) !== number) continue
        changes[code] = lists[at] ?? latest.current.listed[code] ?? null
        // Listed without a removal in the queue: that has failed, or the player has added the folder again.
        for (const { id } of lists[at] ?? []) if (!removalIds.has(id)) leavingIds.delete(id)
      }
      heldChange(changes, leavingIds)
    },
    [heldChange],
  )

  /** Takes the folder out of the list as soon as its removal is queued, and answers how many the system has left. */
  const folderRemove = async (systemCode: SystemCodeType, folderId: Id): Promise<number> => {
    const job = { systemCode, options: { folderId }, toast: TOASTS_OF_PAGE }
    await ipc.apiJobQueue.jobAdd({ type: JobType.FOLDER_REMOVE, ...job })
    heldChange({}, new Set(latest.current.leavingIds).add(folderId))
    return foldersShown(latest.current)[systemCode]?.length ?? 0
  }

  /** Why the path cannot become a folder of the system now, if it cannot. */
  const pathRefusalGet = async (systemCode: SystemCodeType, path: string): Promise<string | undefined> => {
    if (!latest.current.listed[systemCode]) await foldersLoad([systemCode])
    const { listed, leavingIds } = latest.current
    const folder = listed[systemCode]?.find((other) => other.path === path)
    // The waiting removal would take the new folder along, which is the same one to the service.
    if (folder && leavingIds.has(folder.id)) return `Folder is still being removed: ${path}`
    return folder && `Folder already added: ${path}`
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: lists that failed get another chance when the service is back.
  useEffect(() => {
    const available = systems.filter(({ isAvailable }) => isAvailable)
    if (available.length > 0) void foldersLoad(available.map(({ code }) => code))
  }, [systems, apiIsOnline, foldersLoad])

  useEffect(() => {
    const onJobEnded = ({ type, systemCode }: Job) => {
      if (!systemCode || !folderJobTypes.has(type)) return
      void foldersLoad([systemCode])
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
  }, [foldersLoad])

  const systemFolders = useMemo(() => foldersShown(held), [held])
  return { systemFolders, foldersLoad, folderRemove, pathRefusalGet }
}

const foldersShown = ({ listed, leavingIds }: FoldersHeld): SystemFolders =>
  Object.fromEntries(
    Object.entries(listed).map(([code, folders]) => [
      code,
      // A list that failed stays one.
      folders ? folders.filter(({ id }) => !leavingIds.has(id)) : folders,
    ]),
  )

async function removalIdsGet(): Promise<ReadonlySet<Id>> {
  const { jobs } = await ipc.apiJobQueue.queueInfo()
  return new Set(jobs.flatMap(({ type, options }) => (type === JobType.FOLDER_REMOVE && options?.folderId) || []))
}

/** Null when there is no answer to show. */
async function foldersGet(systemCode: SystemCodeType): Promise<UserFolder[] | null> {
  try {
    return serviceContentOrThrow(await ipc.apiVantor.userFoldersGet({ systemCode })).data
  } catch (error) {
    console.error(`[GameFoldersPage] The folders of ${systemCode} could not be loaded:`, error)
    return null
  }
}
