import { useCallback, useEffect, useRef, useState } from 'react'
import { JobType, type SystemCodeType } from '../../../common/enumerations'
import type { Id, Job, JobToast, UserFolder } from '../../../common/records'
import { serviceContentOrThrow } from '../../../common/service/failure'
import { useAppApiStatus } from '../../shell/frame/AppApiStatusProvider'
import { toastError } from '../../shell/kit/AppToasts'
import type { SystemWithAvailability } from '../../shell/stores/SystemsStore'
import type { SystemFolders } from './systemFolderRows'

/** The jobs that change folders or the number of their files. */
const folderJobTypes = new Set<JobType>([JobType.SYSTEM_GAMES_SCAN, JobType.SYSTEM_GAMES_MATCH, JobType.FOLDER_REMOVE])

/** Of jobs that the queue keeps quiet about, because this page tells how they end. */
export const TOASTS_OF_PAGE: JobToast = { success: false, failed: false }

/** The folders of every system that the player can play, kept up to date with the jobs that change them. */
export function useSystemFolders(systems: SystemWithAvailability[]) {
  const { apiIsOnline } = useAppApiStatus()
  const [systemFolders, setSystemFolders] = useState<SystemFolders>({})
  const latest = useRef(systemFolders)
  const loadCount = useRef(0)
  const latestLoads = useRef(new Map<SystemCodeType, number>())
  // The service lists a folder until the job that removes it has run.
  const droppedIds = useRef(new Set<Id>())

  const foldersSet = useCallback((changes: SystemFolders) => {
    latest.current = { ...latest.current, ...changes }
    setSystemFolders(latest.current)
  }, [])

  const foldersLoad = useCallback(
    async (systemCodes: SystemCodeType[]) => {
      const number = ++loadCount.current
      for (const code of systemCodes) latestLoads.current.set(code, number)
      // A list that failed is under way again.
      const failed = systemCodes.filter((code) => latest.current[code] === null)
      foldersSet(Object.fromEntries(failed.map((code) => [code, undefined])))
      const lists = await Promise.all(systemCodes.map(foldersGet))
      const changes: SystemFolders = {}
      for (const [at, code] of systemCodes.entries()) {
        if (latestLoads.current.get(code) !== number) continue
        const folders = lists[at]?.filter(({ id }) => !droppedIds.current.has(id))
        changes[code] = folders ?? latest.current[code] ?? null
      }
      foldersSet(changes)
    },
    [foldersSet],
  )

  /** Takes the folder out of the list as soon as its removal is queued, and answers how many the system has left. */
  const folderRemove = async (systemCode: SystemCodeType, folderId: Id): Promise<number> => {
    // Before the job is there, whose end puts an end to it.
    droppedIds.current.add(folderId)
    try {
      await ipc.apiJobQueue.jobAdd({
        type: JobType.FOLDER_REMOVE,
        systemCode,
        options: { folderId },
        toast: TOASTS_OF_PAGE,
      })
    } catch (error) {
      droppedIds.current.delete(folderId)
      throw error
    }
    const folders = latest.current[systemCode]?.filter(({ id }) => id !== folderId) ?? []
    foldersSet({ [systemCode]: folders })
    return folders.length
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: lists that failed get another chance when the service is back.
  useEffect(() => {
    const available = systems.filter(({ isAvailable }) => isAvailable)
    if (available.length > 0) void foldersLoad(available.map(({ code }) => code))
  }, [systems, apiIsOnline, foldersLoad])

  useEffect(() => {
    const onJobEnded = ({ type, systemCode, options }: Job) => {
      if (!systemCode || !folderJobTypes.has(type)) return
      if (type === JobType.FOLDER_REMOVE) droppedIds.current.delete(String(options?.folderId))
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

  return { systemFolders, foldersLoad, folderRemove }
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
