import { useEffect, useState } from 'react'
import type { Emulator, Id } from '../../../common/records'
import { useUserEmulatorStore } from '../../state/emulators/UserEmulatorStore'
import { uiLogAdd } from '../../state/log/uiLog'

type InstallPaths = Awaited<ReturnType<typeof ipc.apiEmulator.installPathsGet>>

export interface InstallTarget {
  /** The catalogue's entry; missing where it offers none for this computer. */
  available: Emulator | undefined
  /** Missing until the core has told them. */
  paths: InstallPaths | undefined
  /** The core could not tell them. */
  hasFailed: boolean
}

/** What would be installed, and where. */
export function useInstallTarget(emulatorId: Id): InstallTarget {
  const available = useUserEmulatorStore((state) => state.availableEmulators.find(({ id }) => id === emulatorId))
  const [answer, setAnswer] = useState<{ paths?: InstallPaths; hasFailed: boolean }>({ hasFailed: false })
  useEffect(() => {
    if (!available) return
    let isCurrent = true
    ipc.apiEmulator.installPathsGet(available).then(
      (paths) => {
        if (isCurrent) setAnswer({ paths, hasFailed: false })
      },
      (error) => {
        uiLogAdd('error', `Failed to get emulator paths: ${error}`)
        if (isCurrent) setAnswer({ hasFailed: true })
      },
    )
    return () => {
      isCurrent = false
    }
  }, [available])
  return { available, ...answer, paths: answer.paths }
}
