import { useEffect, useMemo, useState } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { ipcErrorMessage } from '../../state/loader/channelErrors'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { autoImportRowsBuild, type SystemFolderFound, systemFoldersFind } from './autoImportRows'
import { autoImportRunShown } from './autoImportRun'
import { importCatalogOf, importPlanBuild } from './importPlan'

const LAST_ROOT_KEY = 'autoImport_lastRomsRoot'

interface AutoImportOptions {
  /** Called when the import starts. From then on it runs to its end, also when the screen is closed. */
  onStart?: () => void
  onQueued?: () => void
  onFailed?: () => void
}

export type AutoImportState = ReturnType<typeof useAutoImport>

/** The state of the mass import's screen: the root folder, its systems, and the start of the import. */
export function useAutoImport({ onStart, onQueued, onFailed }: AutoImportOptions) {
  const [romsRoot, setRomsRoot] = useState<string | null>(null)
  const [found, setFound] = useState<SystemFolderFound[]>([])
  const [error, setError] = useState<string | null>(null)
  const [isPicking, setIsPicking] = useState(false)
  const [isScanning, setIsScanning] = useState(false)
  const [isStartingImport, setIsStartingImport] = useState(false)
  const { userId } = useAuth()
  const systemsState = useSystemsStore()
  const emulatorsState = useUserEmulatorStore()

  useEffect(() => {
    void useSystemsStore.getState().initSystems()
    void useUserEmulatorStore.getState().initEmulators()
  }, [])

  const catalog = useMemo(() => importCatalogOf(systemsState, emulatorsState), [systemsState, emulatorsState])
  const rows = useMemo(() => autoImportRowsBuild(found, catalog.systems), [found, catalog])
  /** The systems for which the import will install an emulator or a core. */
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
      // Messages of the file system such as "ENOENT" go to the log, not to the player.
      console.error('[AutoImport] The folder could not be read:', failure)
      setError('Could not read that folder. Check permissions and path.')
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

  const canStartImport = systemsState.isLoaded && emulatorsState.isLoaded && rows.length > 0 && !isStartingImport

  const importStart = async () => {
    if (!canStartImport) return
    setIsStartingImport(true)
    onStart?.()
    // After success `isStartingImport` stays true: another screen follows, and a second press must not start the import
    // again.
    if (await autoImportRunShown(rows, catalog, userId)) return onQueued?.()
    onFailed?.()
    setIsStartingImport(false)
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
