// The jobs that change what is installed, as the emulator pages start and follow them.
import { JobStatus, JobType } from '../../common/enumerations'
import type { Emulator, Id, Job, JobRequest } from '../../common/records'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { type JobProgress, useJobQueueStore } from '../state/jobs/JobQueueStore'

/** Adds a job, and ends when the window's copy of the queue knows it. */
export async function emulatorJobAdd(request: JobRequest): Promise<void> {
  await ipc.apiJobQueue.jobAdd(request)
  await useJobQueueStore.getState().refresh()
}

/** Registers the emulator inside this program. Nothing is downloaded: it only gets its folder. */
export async function webEmulatorRegistration(emulator: Emulator): Promise<JobRequest> {
  const { pathBase, pathData } = await ipc.apiEmulator.installPathsGet(emulator)
  return { type: JobType.EMULATOR_REGISTER, systemCode: null, options: { emulator, pathBase, pathData } }
}

const installTypes: JobType[] = [JobType.EMULATOR_INSTALL, JobType.EMULATOR_REGISTER]
const removalTypes: JobType[] = [JobType.EMULATOR_UNINSTALL, JobType.EMULATOR_DEREGISTER]

const useJob = (isMeant: (job: Job) => boolean) =>
  useJobQueueStore(({ jobQueueInfo }) => jobQueueInfo.jobs.find(isMeant))

export interface InstallWork {
  isUnderWay: boolean
  /** Percent. */
  percent: number
  stageText: string
}

/** The work on a catalogue emulator that is being installed or registered. */
export function useInstallWork(emulatorId: Id): InstallWork {
  const job = useJob(({ type, options }) => installTypes.includes(type) && options?.emulator?.id === emulatorId)
  const progress = useJobQueueStore(({ jobProgress }) => (job ? jobProgress[job.id] : undefined))
  // The job is done, and what is installed is loaded anew.
  const isSettling = useUserEmulatorStore((state) => state.isLoading) && !job
  if (isSettling) return { isUnderWay: true, percent: 100, stageText: 'Extracting...' }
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

/** The catalogue ids of the cores that are being installed, and of those that are being removed. */
export const coreIdsInWork = (jobs: Job[]) => ({
  installing: jobs.filter(({ type }) => type === JobType.EMULATOR_CORE_INSTALL).map(({ options }) => options?.core?.id),
  uninstalling: jobs
    .filter(({ type }) => type === JobType.EMULATOR_CORE_UNINSTALL)
    .map(({ options }) => (options?.userEmulatorCore as { coreId?: Id } | undefined)?.coreId),
})
