import { useState } from 'react'
import type { SystemCodeType } from '../../common/enumerations'
import { serviceContentOrThrow } from '../../common/serviceAnswer'
import { systemInstall } from '../folders/import/autoImportRun'
import { systemFolderChoose } from '../folders/systemFolderChoose'
import { toastError } from '../kit/AppToasts'
import type { JobFollowed } from '../state/jobs/jobFollow'
import { scanJobsFollow } from '../state/jobs/scanJobs'
import { ipcErrorMessage } from '../state/loader/channelErrors'
import { TOASTS_OF_WIZARD } from './webEmulatorSetup'
import { welcomeSystems } from './welcomeSystems'

const LAST_DIRECTORY_KEY = 'welcomeSingleSystem_lastDirectory'

export interface TrialImport {
  /**
   * "checking": the scan has ended, and the games of the system are being counted. "installing": games were found, and
   * the emulator or core for them is being installed.
   */
  stage: 'choosing' | 'processing' | 'checking' | 'installing' | 'done'
  /** Counts all games of the system, also of other folders. Null when the service could not tell. */
  gamesFoundCount: number | null
  /** Why the scan or the match job failed. */
  failedMessage: string | null
  /** Why the emulator or core for the system could not be installed. */
  installFailure: string | null
}

const TRIAL_NONE: TrialImport = {
  stage: 'choosing',
  gamesFoundCount: null,
  failedMessage: null,
  installFailure: null,
}

/** Imports one folder of one system, with the emulator or core that plays its games. */
export function useTrialImport() {
  const [systemCode, setSystemCode] = useState<SystemCodeType | ''>('')
  const [isAdding, setIsAdding] = useState(false)
  const [trial, setTrial] = useState(TRIAL_NONE)

  const trialClear = () => setTrial(TRIAL_NONE)

  const systemSelect = (code: SystemCodeType | '') => {
    setSystemCode(code)
    trialClear()
  }

  const folderAdd = async () => {
    if (!systemCode || isAdding) return
    setIsAdding(true)
    trialClear()
    try {
      const jobs = await folderChooseAndQueue(systemCode)
      if (jobs?.every(({ isAdded }) => isAdded)) void jobsWatch(systemCode, jobs)
      else if (jobs) {
        toastError('Could not queue import jobs.')
        setTrial({ ...TRIAL_NONE, failedMessage: 'Could not queue import jobs for this system.' })
      }
    } catch (error) {
      console.error('[WelcomeTrialImport] The folder could not be added:', error)
      toastError('Failed to add folder for this system.')
    } finally {
      setIsAdding(false)
    }
  }

  const jobsWatch = async (code: SystemCodeType, jobs: JobFollowed[]) => {
    setTrial({ ...TRIAL_NONE, stage: 'processing' })
    try {
      await Promise.all(jobs.map(({ ended }) => ended))
    } catch (error) {
      setTrial({ ...TRIAL_NONE, failedMessage: ipcErrorMessage(error, 'One of the import jobs failed.') })
      return
    }
    await gamesCheck(code)
  }

  const gamesCheck = async (code: SystemCodeType) => {
    setTrial({ ...TRIAL_NONE, stage: 'checking' })
    const gamesFoundCount = await gamesCount(code)
    // A folder without games installs nothing: emulators can be long downloads, and the next folder's scan would wait
    // for it.
    if (gamesFoundCount === 0) return setTrial({ ...TRIAL_NONE, stage: 'done', gamesFoundCount })
    setTrial({ ...TRIAL_NONE, stage: 'installing', gamesFoundCount })
    const installFailure = await systemInstall(code).then(
      () => null,
      (error) => ipcErrorMessage(error, 'The emulator could not be installed.'),
    )
    setTrial({ ...TRIAL_NONE, stage: 'done', gamesFoundCount, installFailure })
  }

  return {
    systemCode,
    systemSelect,
    systemClear: () => setSystemCode(''),
    isAdding,
    trial,
    trialClear,
    folderAdd,
    /** Counts the games again, after some were matched by hand. */
    gamesCheck: () => void (systemCode && gamesCheck(systemCode)),
  }
}

/** Counts all games of the system in the library. Null when the service does not tell. */
async function gamesCount(systemCode: SystemCodeType): Promise<number | null> {
  try {
    const answer = await ipc.apiVantor.userGamesGet({ systemCode, page: 1, limit: 1 })
    const { total, data } = serviceContentOrThrow(answer)
    return total ?? data.length
  } catch (error) {
    console.error('[WelcomeTrialImport] The games could not be counted:', error)
    return null
  }
}

/** Returns nothing when the player cancelled the folder dialog, or when the folder was refused, which a toast tells. */
async function folderChooseAndQueue(systemCode: SystemCodeType): Promise<JobFollowed[] | undefined> {
  const label = welcomeSystems.find(({ value }) => value === systemCode)?.label ?? systemCode
  const path = await systemFolderChoose(label, LAST_DIRECTORY_KEY)
  if (path === undefined) return
  const { valid, error } = await ipc.apiFileSystem.folderValidateForLibrary(path, systemCode)
  if (!valid) {
    toastError(error || 'Cannot add this folder.')
    return
  }

  const { id: folderId } = serviceContentOrThrow(await ipc.apiVantor.userFolderCreate({ systemCode, path }))
  return scanJobsFollow({ systemCode, options: { folderId }, toast: TOASTS_OF_WIZARD })
}
