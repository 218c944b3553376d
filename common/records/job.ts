import type { JobStatus, JobType, SystemCodeType } from '../enumerations'
import type { Id } from './basics'

// What becomes of a job when one that it depends on has failed.
export type JobDependencyPolicy = 'ABORT_ON_FAILED' | 'RUN_ANYWAY'

// A piece of background work in the core's queue.
export interface Job {
  // Begins with the job's type unless whoever added the job chose another; never a bare number.
  id: string
  type: JobType
  status: JobStatus
  titlePending: string
  titleSuccess: string
  titleFailed: string
  // Null for jobs that belong to no single system.
  systemCode: SystemCodeType | null
  options?: JobOptions
  dependsOn?: string[]
  dependencyPolicy?: JobDependencyPolicy
  toast?: JobToast
  results?: JobResults
}

// Each type of job has options of its own. Those named here are shown to the player, or tell two jobs of a type apart.
export interface JobOptions {
  // STEAM_FOLDER_ID stands for all Steam games.
  folderId?: Id
  // PC only: one of the two halves of a scan.
  pcScanMode?: 'steam' | 'folders'
  emulatorId?: Id
  core?: { id?: Id; title?: string }
  emulator?: { id?: Id; title?: string }
  userEmulator?: { id?: Id; emulator?: { title?: string } | null }
  userEmulatorCore?: { id?: Id; emulatorCore?: { title?: string } }
  gameTitle?: string
  gameId?: Id
  [option: string]: unknown
}

export interface JobResults {
  numRecordsAffected: number
  // What the player has to know although the job has succeeded.
  notice?: string
  [figure: string]: unknown
}

export interface JobToast {
  // False silences that toast.
  success?: boolean
  failed?: boolean
  // Jobs with the same key raise at most one error toast, and only the final one a success toast.
  batchKey?: string
  batchFinal?: boolean
}

export interface JobRequest {
  id?: string
  type: JobType
  systemCode?: SystemCodeType | null
  options?: JobOptions
  dependsOn?: string[]
  dependencyPolicy?: JobDependencyPolicy
  toast?: JobToast
}

export interface JobQueueInfo {
  isRunning: boolean
  numJobs: number
  // In the order in which they were added; finished jobs are gone.
  jobs: Job[]
}
