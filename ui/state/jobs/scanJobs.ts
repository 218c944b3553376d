import { JobType } from '../../../common/enumerations'
import type { JobRequest } from '../../../common/records'
import { type JobFollowed, jobFollow } from './jobFollow'

/** The jobs that bring the games of folders into the library, in the order in which the queue runs them. */
export const SCAN_JOBS: readonly JobType[] = [JobType.SYSTEM_GAMES_SCAN, JobType.SYSTEM_GAMES_MATCH]

/** Adds the scan jobs of one folder, and follows each to its end. */
export async function scanJobsFollow(request: Omit<JobRequest, 'type'>): Promise<JobFollowed[]> {
  const jobs: JobFollowed[] = []
  for (const type of SCAN_JOBS) jobs.push(await jobFollow({ type, ...request }))
  return jobs
}
