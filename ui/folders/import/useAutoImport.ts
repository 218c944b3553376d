import { useEffect, useMemo, useState } from 'react'
import { OsType, PlatformOsMap, type SystemCodeType } from '../../../common/enumerations'
import { toastError } from '../../kit/AppToasts'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { autoImportRowsBuild, type SystemFolderFound, systemFoldersFind } from './autoImportRows'
import { autoImportRun } from './autoImportRun'
import { type ImportCatalog, importPlanBuild } from './importPlan'

const LAST_ROOT_KEY = 'autoImport_lastRomsRoot'

interface AutoImportOptions {
  /** The import begins, and goes on whatever becomes of the screen. */
  onStart?: () => void
  onQueued?: () => void
  onFailed?: () => void
}

export type AutoImportState = ReturnType<typeof useAutoImport>

/** A folder that holds one folder for each system, up to the import of all of them. */
export function useAutoImport({ onStart, onQueued, onFailed }: AutoImportOptions) {
  const [romsRoot, setRomsRoot] = useState<string | null>(null)
  const [found, setFound] = useState<SystemFolderFound[]>([])
  const [error, setError] = useState<string | null>(null)
  const [isPicking, setIsPicking] = useState(false)
  const [isScanning, setIsScanning] = useState(false)
  const [isStartingImport, setIsStartingImport] = useState(false)
  const { systems, isLoaded: hasSystems } = useSystemsStore()
  const { allEmulators, availableEmulators, userEmulators, isLoaded: hasEmulators } = useUserEmulatorStore()

  useEffect(() => {
    void useSystemsStore.getState().initSystems()
    void useUserEmulatorStore.getState().initEmulators()
  }, [])

  const rows = useMemo(() => autoImportRowsBuild(found, systems), [found, systems])
  const catalog = useMemo<ImportCatalog>(
    () => ({
      systems,
      allEmulators,
      availableEmulators,
      userEmulators,
      osType: PlatformOsMap[ipc.platform] ?? OsType.LINUX,
    }),
    [systems, allEmulators, availableEmulators, userEmulators],
  )
  /** The systems for which the import installs something. */
  const systemsInstalled = useMemo<ReadonlySet<SystemCodeType>>(() => {
    const targets = importPlanBuild(
      rows.map(({ systemCode }) => systemCode),
      catalog,
    )
    return new Set(targets.map(({ systemCode }) => systemCode))
  }, [rows, catalog])

  const scan = async (root: string) => {
    setIsScanning(true)
    setError(null)
    try {
      setFound(await systemFoldersFind(root))
    } catch (failure) {
      setError(ipcErrorMessage(failure, 'Could not read that folder. Check permissions and path.'))
      setFound([])
    } finally {
      setIsScanning(false)
    }
  }

  const rootPick = async () => {
    setIsPicking(true)
    try {
      const chosen = await ipc.apiFileSystem.folderSelectDialog({
        title: 'Select your ROMs folder (e.g. RetroBat roms, or a folder of system subfolders)',
        defaultPath: localStorage.getItem(LAST_ROOT_KEY) || undefined,
      })
      if (!chosen) return
      localStorage.setItem(LAST_ROOT_KEY, chosen.folderPath)
      setRomsRoot(chosen.folderPath)
      await scan(chosen.folderPath)
    } catch (failure) {
      setError(ipcErrorMessage(failure))
    } finally {
      setIsPicking(false)
    }
  }

  const canStartImport = hasSystems && systems.length > 0 && hasEmulators && rows.length > 0 && !isStartingImport

  const importStart = async () => {
    if (!canStartImport) return
    setIsStartingImport(true)
    onStart?.()
    try {
      const { emulatorQueuedError, folderWarnings } = await autoImportRun(rows, catalog)
      if (emulatorQueuedError) throw new Error(emulatorQueuedError)
      if (folderWarnings.length > 0) {
        console.warn('[AutoImport] Folders were left out:', folderWarnings)
        toastError(`${folderWarnings.length} folder(s) skipped - check paths and permissions.`)
      }
      onQueued?.()
    } catch (failure) {
      toastError(ipcErrorMessage(failure, 'Failed to queue import'))
      onFailed?.()
      // Once everything is queued, this screen gives way to another, and is no longer pressed a second time.
      setIsStartingImport(false)
    }
  }

  return {
    romsRoot,
    rows,
    systemsInstalled,
    error,
    isScanning,
    isBusy: isPicking || isScanning || isStartingImport,
    isStartingImport,
    canStartImport,
    rootPick,
    rescan: () => romsRoot !== null && scan(romsRoot),
    importStart,
  }
}
