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
   * "checking": the folder is in the library, and its games are being counted. "installing": there are games, and what
   * plays them arrives.
   */
  stage: 'choosing' | 'processing' | 'checking' | 'installing' | 'done'
  /** Of all games of the system. Null when it could not be told. */
  gamesFoundCount: number | null
  /** Why the games could not be brought in. */
  failedMessage: string | null
  /** Why nothing is installed that plays the games. */
  installFailure: string | null
}

const TRIAL_NONE: TrialImport = {
  stage: 'choosing',
  gamesFoundCount: null,
  failedMessage: null,
  installFailure: null,
}

/** One folder of one system, brought into the library to see how that goes. */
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
    setTrial({ ...TRIAL_NONE, stage: 'checking' })
    const gamesFoundCount = await gamesCount(code)
    // An emulator can be a long download, and the player may have meant another folder.
    if (gamesFoundCount === 0) return setTrial({ ...TRIAL_NONE, stage: 'done', gamesFoundCount })
    setTrial({ ...TRIAL_NONE, stage: 'installing', gamesFoundCount })
    const installFailure = await systemInstall(code).then(
      () => null,
      (error) => ipcErrorMessage(error, 'The emulator could not be installed.'),
    )
    setTrial({ ...TRIAL_NONE, stage: 'done', gamesFoundCount, installFailure })
  }

  return { systemCode, systemSelect, systemClear: () => setSystemCode(''), isAdding, trial, trialClear, folderAdd }
}

/** Of all games of the system. Null when the service does not tell. */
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

/** Nothing when the player has changed his mind, or when the folder cannot be used, which he is told. */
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
