// Queues and follows the jobs that install and remove emulators and cores.
import { useState } from 'react'
import { JobStatus, JobType } from '../../common/enumerations'
import type { Emulator, Id, Job, JobRequest } from '../../common/records'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { type JobProgress, useJobQueueStore } from '../state/jobs/JobQueueStore'

/** Ends when the job stands in the window's copy of the queue, so that a busy button does not flicker. */
export async function emulatorJobAdd(request: JobRequest): Promise<void> {
  await ipc.apiJobQueue.jobAdd(request)
  await useJobQueueStore.getState().refresh()
}

/** The in-app emulator is registered only: nothing is downloaded for it. */
export async function webEmulatorRegistration(emulator: Emulator): Promise<JobRequest> {
  const { pathBase, pathData } = await ipc.apiEmulator.installPathsGet(emulator)
  return { type: JobType.EMULATOR_REGISTER, systemCode: null, options: { emulator, pathBase, pathData } }
}

const installTypes: JobType[] = [JobType.EMULATOR_INSTALL, JobType.EMULATOR_REGISTER]
const removalTypes: JobType[] = [JobType.EMULATOR_UNINSTALL, JobType.EMULATOR_DEREGISTER]

const useJob = (isMatch: (job: Job) => boolean) =>
  useJobQueueStore(({ jobQueueInfo }) => jobQueueInfo.jobs.find(isMatch))

export interface InstallWork {
  isUnderWay: boolean
  /** Percent. */
  percent: number
  stageText: string
}

/** The progress of the job that installs or registers a catalogue emulator. */
export function useInstallWork(emulatorId: Id): InstallWork {
  const job = useJob(({ type, options }) => installTypes.includes(type) && options?.emulator?.id === emulatorId)
  const progress = useJobQueueStore(({ jobProgress }) => (job ? jobProgress[job.id] : undefined))
  const isLoading = useUserEmulatorStore((state) => state.isLoading)
  const loaded = useUserEmulatorStore(({ loadError, userEmulators }) => loadError ?? userEmulators)
  const [loadedBefore, setLoadedBefore] = useState<unknown>()
  if (job && loadedBefore !== loaded) setLoadedBefore(loaded)
  // The job has ended, and the emulators are loaded for the first time since.
  if (!job && isLoading && loadedBefore === loaded)
    return { isUnderWay: true, percent: 100, stageText: 'Extracting...' }
  if (!job) return { isUnderWay: false, percent: 0, stageText: 'Downloading...' }
  return { isUnderWay: true, percent: progress?.percent ?? 0, stageText: stageText(job, progress) }
}

function stageText({ status }: Job, progress?: JobProgress): string {
  if (status !== JobStatus.RUNNING) return 'Waiting for other work...'
  return progress?.stage === 'extract' ? 'Extracting...' : 'Downloading...'
}

export const useIsRemovalQueued = (userEmulatorId: Id | undefined): boolean =>
  useJob(({ type, options }) => removalTypes.includes(type) && options?.userEmulator?.id === userEmulatorId) !==
  undefined

/** The catalogue ids of the cores with a queued install or removal. */
export const coreIdsInWork = (jobs: Job[]) => ({
  installing: jobs.filter(({ type }) => type === JobType.EMULATOR_CORE_INSTALL).map(({ options }) => options?.core?.id),
  uninstalling: jobs
    .filter(({ type }) => type === JobType.EMULATOR_CORE_UNINSTALL)
    .map(({ options }) => (options?.userEmulatorCore as { coreId?: Id } | undefined)?.coreId),
})
