// The jobs that start a game or an emulator. They end when it runs, not when the player closes it.
import type { LauncherDescriptor, UserFile } from '../../../common/records'
import { isServiceFailure } from '../../../common/serviceAnswer'
import { STATES_LIMIT } from '../../launch/saves/cloudStates'
import { loggerGet } from '../../system/LoggerApi'
import { type JobExecution, jobLog, type QueuedJob } from './JobExecution'
import { remoteStatesChoose } from './remoteStatesChoose'

interface LaunchOptions {
  userFile?: UserFile
  userEmulator?: LauncherDescriptor
  launchId?: string
}

export const launchPreflightState: JobExecution = async (job, services) => {
  const { userFile, userEmulator, launchId } = launchOptionsOf(job)
  jobLog(job, ` START: launchId=${launchId}`)
  if (!userFile || !userEmulator) throw new Error('State preflight missing userFile or userEmulator')
  const { emulator } = services
  const { statePath, stateFileExtensions, stateCore } = await emulator.statePreflightContextResolve(
    userFile,
    userEmulator,
  )
  if (!statePath) {
    jobLog(job, ' SKIP: no state path for launcher')
    return
  }
  const query = { os: userEmulator.os, limit: STATES_LIMIT, userFileId: userFile.id }
  const answer = await services.vantor.userFileStatesGet(query)
  if (isServiceFailure(answer)) {
    // Without a connection the player still plays, with the states that lie on this computer.
    loggerGet().warn(`[JobExecute] LAUNCH_PREFLIGHT_STATE: remote states not listed: ${answer.message}`)
    return
  }
  const files = remoteStatesChoose(answer.data, stateFileExtensions, stateCore)
  if (!files.length) {
    jobLog(job, ' SKIP: no remote states')
    return
  }
  const result = await emulator.launchPreflightState({ id: job.id, statePath, files })
  const { success, downloaded, skipped, error } = result
  // The emulator service tells the player, and the game starts without the states from the cloud.
  if (!success) loggerGet().warn(`[JobExecute] LAUNCH_PREFLIGHT_STATE: ${error}`)
  jobLog(job, ` COMPLETE: downloaded=${downloaded} skipped=${skipped}`)
  return { numRecordsAffected: downloaded }
}

export const launchExec: JobExecution = async (job, services) => {
  const { userFile, userEmulator, launchId } = launchOptionsOf(job)
  if (!userFile || !userEmulator) throw new Error('Launch execution missing userFile or userEmulator')
  const { success } = await services.emulator.gamePlay(userFile, userEmulator)
  if (!success) throw failureAlreadyTold(job, 'Launch execution failed')
  jobLog(job, ` COMPLETE: launchId=${launchId}`)
}

export const emulatorLaunch: JobExecution = async (job, services) => {
  const { userEmulator } = launchOptionsOf(job)
  if (!userEmulator) throw new Error('Emulator launch missing userEmulator')
  const { success } = await services.emulator.emulatorLaunch(userEmulator)
  if (!success) throw failureAlreadyTold(job, 'Emulator launch failed')
  jobLog(job, ` COMPLETE: userEmulatorId=${userEmulator.id}`)
}

/** Switches off the job's error toast: the emulator service has shown the player a message with the reason already. */
function failureAlreadyTold(job: QueuedJob, message: string): Error {
  job.toast = { ...job.toast, failed: false }
  return new Error(message)
}

const launchOptionsOf = ({ options }: QueuedJob) => options as LaunchOptions
