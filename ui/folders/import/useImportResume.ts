import { useEffect } from 'react'
import { useAuth } from '../../state/account/AuthenticationProvider'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { useSystemsStore } from '../../state/systems/SystemsStore'
import { autoImportRowsBuild } from './autoImportRows'
import { autoImportRunShown } from './autoImportRun'
import { importPendingGet } from './importPending'
import { importCatalogOf } from './importPlan'

/** At the start of the program, resumes the import that was under way when it was closed. */
export function useImportResume(): void {
  const { userId } = useAuth()
  const hasSystems = useSystemsStore((state) => state.isLoaded)
  const hasEmulators = useUserEmulatorStore((state) => state.isLoaded)
  useEffect(() => {
    if (userId === null || !hasSystems || !hasEmulators) return
    importPendingGet(userId)
      .then((folders) => {
        const catalog = importCatalogOf(useSystemsStore.getState(), useUserEmulatorStore.getState())
        const rows = autoImportRowsBuild(folders, catalog.systems)
        return rows.length > 0 ? autoImportRunShown(rows, catalog, userId, true) : undefined
      })
      .catch((error) => console.error('[AutoImport] The import does not go on:', error))
  }, [userId, hasSystems, hasEmulators])
}
