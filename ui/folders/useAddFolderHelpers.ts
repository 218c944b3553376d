import { useEffect, useState } from 'react'
import { useUserEmulatorStore, useUserEmulators } from '../state/emulators/UserEmulatorStore'
import type { SystemWithAvailability } from '../state/systems/SystemsStore'
import { type AddFolderHelpers, addFolderHelpersGet } from './folderGate'

/** Why some systems take no folders yet: their BIOS or firmware files are missing. */
export function useAddFolderHelpers(systems: SystemWithAvailability[]): AddFolderHelpers {
  const userEmulators = useUserEmulators()
  const choices = useUserEmulatorStore((state) => state.launcherChoiceBySystem)
  const [helpers, setHelpers] = useState<AddFolderHelpers>({})
  useEffect(() => {
    let isNewest = true
    addFolderHelpersGet(systems, userEmulators, choices)
      .catch((error): AddFolderHelpers => {
        console.error('[GameFoldersPage] The BIOS files could not be checked:', error)
        // When the BIOS files could not be checked, every system takes folders.
        return {}
      })
      .then((found) => isNewest && setHelpers(found))
    return () => {
      isNewest = false
    }
  }, [systems, userEmulators, choices])
  return helpers
}
