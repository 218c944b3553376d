import { useEffect, useState } from 'react'
import type { BiosCheckResult } from '../../../common/channel/fileSystem'
import { BiosStatus, type SystemCodeType } from '../../../common/enumerations'
import type { LaunchEmulator } from '../../../common/records'
import { userEmulatorChange } from '../userEmulatorChange'
import { useWindowReturn } from '../useWindowReturn'
import { biosStatusOf } from './emulatorBios'

interface BiosCheckOptions {
  systemCodes: SystemCodeType[]
  /** Returns the BIOS folder to check. */
  folderGet: (userEmulator: LaunchEmulator) => Promise<string | null> | string | null
  /** Whether the result is stored at the service for the emulators list. The result for a single core is not. */
  isStored: boolean
  /** Called when all required files were found. */
  onComplete?: (userEmulator: LaunchEmulator, folder: string) => Promise<void>
}

interface BiosCheck {
  /** Missing until the first check has ended. */
  status?: BiosStatus
  checks: BiosCheckResult[]
  folder: string | null
}

/** Checks the BIOS files when it mounts, whenever the folder changes, and when the player returns to the window. */
export function useBiosCheck(userEmulator: LaunchEmulator, options: BiosCheckOptions) {
  const [isVerifying, setIsVerifying] = useState(true)
  const [check, setCheck] = useState<BiosCheck>({ checks: [], folder: null })
  const [returns, setReturns] = useState(0)

  useWindowReturn(() => setReturns(returns + 1))

  const { id, path, pathBios } = userEmulator
  // biome-ignore lint/correctness/useExhaustiveDependencies: the record changes with the status that is stored here.
  useEffect(() => {
    let isCurrent = true
    const run = async () => {
      const { systemCodes, folderGet, isStored, onComplete } = options
      const folder = await folderGet(userEmulator)
      const isCheckable = systemCodes.length > 0 && folder
      const checks = isCheckable ? await ipc.apiFileSystem.biosFilesCheckMultiple(folder, systemCodes) : []
      if (!isCurrent) return
      const status = isCheckable
        ? biosStatusOf(checks)
        : systemCodes.length > 0
          ? BiosStatus.NOT_CHECKED
          : BiosStatus.NOT_REQUIRED
      setCheck({ status, checks, folder })
      if (folder && checks.length > 0 && checks.every(({ allRequiredFound }) => allRequiredFound))
        await onComplete?.(userEmulator, folder)
      if (isStored && isCurrent && status !== userEmulator.biosStatus)
        await userEmulatorChange(userEmulator, { biosStatus: status })
    }
    setIsVerifying(true)
    run()
      .catch((error) => console.error('[BiosCheck] The files could not be checked:', error))
      .finally(() => {
        if (isCurrent) setIsVerifying(false)
      })
    return () => {
      isCurrent = false
    }
  }, [id, path, pathBios, options.systemCodes.join(), options.isStored, returns])

  return { ...check, isVerifying }
}
