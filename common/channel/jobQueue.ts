import type { JobQueueInfo, JobRequest, LauncherDescriptor, UserFile } from '../records'

export interface JobQueueCalls {
  // The job's id, or null when the queue refuses it: its id is queued already, or its dependencies form a circle.
  jobAdd(request: JobRequest): Promise<string | null>
  launchChainAdd(userFile: UserFile, launcher: LauncherDescriptor): Promise<LaunchChain>
  queueProcess(): Promise<void>
  queueInfo(): Promise<JobQueueInfo>
}

export interface LaunchChain {
  launchId: string
  stateJobId: string | null
  execJobId: string | null
}
