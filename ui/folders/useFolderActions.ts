import { useState } from 'react'
import { JobType, SystemCodeType } from '../../common/enumerations'
import { STEAM_FOLDER_ID } from '../../common/library/steamGames'
import type { Id, System } from '../../common/records'
import { apiErrorMessageGet, SERVICE_FAILURE_FALLBACK, serviceContentOrThrow } from '../../common/serviceAnswer'
import { toastError } from '../kit/AppToasts'
import { useJobQueueStore } from '../state/jobs/JobQueueStore'
import { SCAN_JOBS } from '../state/jobs/scanJobs'
import { systemFolderChoose } from './systemFolderChoose'
import { folderRemove, foldersReload, pathRefusalGet, TOASTS_OF_PAGE } from './useSystemFolders'

const LAST_DIRECTORY_KEY = 'folderDialog_lastDirectory'
const ADD_FAILED = 'Failed to add folder'

// The scan of a small Steam library ends before the player can read "Scanning...", so it shows at least this long.
const STEAM_SCAN_SHOWN_MS = 1500

/** The actions of the game folders page: add, remove and scan folders. */
export function useFolderActions() {
  const [addingSystem, setAddingSystem] = useState<SystemCodeType | null>(null)
  const [isSteamAdding, setIsSteamAdding] = useState(false)
  const [isSteamRemoving, setIsSteamRemoving] = useState(false)
  const [removingFolderIds, setRemovingFolderIds] = useState<ReadonlySet<Id>>(new Set())
  const isSteamScanQueued = useJobQueueStore(({ jobQueueInfo }) =>
    jobQueueInfo.jobs.some(
      ({ type, options }) => type === JobType.SYSTEM_GAMES_SCAN && options?.pcScanMode === 'steam',
    ),
  )

  const folderAdd = async (system: System) => {
    if (addingSystem) return
    setAddingSystem(system.code)
    try {
      const refusal = await folderChooseAndAdd(system)
      if (refusal) toastError(refusal)
    } catch (error) {
      console.error('[GameFoldersPage] Failed to add folder:', error)
      toastError(ADD_FAILED)
    } finally {
      setAddingSystem(null)
    }
  }

  /** Returns why the folder was refused, if it was. */
  const folderChooseAndAdd = async ({ code: systemCode, title }: System): Promise<string | undefined> => {
    const path = await systemFolderChoose(title || systemCode, LAST_DIRECTORY_KEY)
    if (path === undefined) return
    const pathRefusal = await pathRefusalGet(systemCode, path)
    if (pathRefusal) return pathRefusal
    const { valid, error } = await ipc.apiFileSystem.folderValidateForLibrary(path, systemCode)
    if (!valid) return error || 'Cannot add this folder'

    const answer = await ipc.apiVantor.userFolderCreate({ systemCode, path })
    const refusal = apiErrorMessageGet(answer, ADD_FAILED)
    if (refusal) return refusal === SERVICE_FAILURE_FALLBACK.message ? ADD_FAILED : refusal
    const job = { systemCode, options: { folderId: serviceContentOrThrow(answer).id }, toast: TOASTS_OF_PAGE }
    for (const type of SCAN_JOBS) await ipc.apiJobQueue.jobAdd({ type, ...job })
    await foldersReload(systemCode)
  }

  const steamAdd = async () => {
    if (isSteamAdding) return
    setIsSteamAdding(true)
    const job = { systemCode: SystemCodeType.PC, options: { pcScanMode: 'steam' } } as const
    try {
      for (const type of SCAN_JOBS) await ipc.apiJobQueue.jobAdd({ type, ...job })
      setTimeout(() => setIsSteamAdding(false), STEAM_SCAN_SHOWN_MS)
    } catch (error) {
      console.error('[GameFoldersPage] Failed to start Steam scan:', error)
      toastError('Failed to start Steam scan')
      setIsSteamAdding(false)
    }
  }

  const steamRemove = async () => {
    if (isSteamRemoving) return
    setIsSteamRemoving(true)
    try {
      await folderRemove(SystemCodeType.PC, STEAM_FOLDER_ID)
    } catch (error) {
      console.error('[GameFoldersPage] Failed to remove Steam games:', error)
      toastError('Failed to remove Steam games')
    } finally {
      setIsSteamRemoving(false)
    }
  }

  /** Returns how many folders the system has left. */
  const folderRemoveShown = async (systemCode: SystemCodeType, folderId: Id): Promise<number | undefined> => {
    setRemovingFolderIds((ids) => new Set(ids).add(folderId))
    try {
      return await folderRemove(systemCode, folderId)
    } catch (error) {
      console.error('[GameFoldersPage] Failed to remove folder:', error)
      toastError('Failed to remove folder')
    } finally {
      setRemovingFolderIds((ids) => new Set([...ids].filter((id) => id !== folderId)))
    }
  }

  return {
    addingSystem,
    isSteamScanning: isSteamAdding || isSteamScanQueued,
    isSteamRemoving,
    removingFolderIds,
    folderAdd,
    steamAdd,
    steamRemove,
    folderRemove: folderRemoveShown,
  }
}
