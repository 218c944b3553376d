import { useEffect, useState } from 'react'
import { useUserEmulatorStore, useUserEmulators } from '../state/emulators/UserEmulatorStore'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import { type AddFolderHelpers, addFolderHelpersGet } from './folderGate'

/** The systems that take no folders yet, and why. */
export function useAddFolderHelpers(systems: SystemWithAvailability[]): AddFolderHelpers {
  const userEmulators = useUserEmulators()
  const choices = useUserEmulatorStore((state) => state.launcherChoiceBySystem)
  const [helpers, setHelpers] = useState<AddFolderHelpers>({})
  useEffect(() => {
    let isNewest = true
    addFolderHelpersGet(systems, userEmulators, choices)
      .catch((error): AddFolderHelpers => {
        console.error('[GameFoldersPage] The BIOS files could not be checked:', error)
        // Without a check every system takes folders.
        return {}
      })
      .then((found) => isNewest && setHelpers(found))
    return () => {
      isNewest = false
    }
  }, [systems, userEmulators, choices])
  return helpers
}
