// The rules by which jobs wait for each other.
import { JobStatus } from '../../common/enumerations'
import type { Job, JobRequest } from '../../common/records'

/** `unresolved`: a dependency is neither in the queue nor among the finished jobs; it may still be added. */
export type DependencyOutcome = 'runnable' | 'skip' | 'unresolved' | 'wait'

export interface Dependent {
  dependsOn: string[]
  dependencyPolicy: NonNullable<JobRequest['dependencyPolicy']>
}

const isFailed = (status?: JobStatus) => status === JobStatus.FAILED || status === JobStatus.SKIPPED

export function dependenciesEvaluate(
  { dependsOn, dependencyPolicy }: Dependent,
  statusOf: (jobId: string) => JobStatus | undefined,
): DependencyOutcome {
  const statuses = dependsOn.map(statusOf)
  const isAnyway = dependencyPolicy === 'RUN_ANYWAY'
  if (!isAnyway && statuses.some(isFailed)) return 'skip'
  if (statuses.includes(undefined)) return 'unresolved'
  return isAnyway || statuses.every((status) => status === JobStatus.COMPLETED) ? 'runnable' : 'wait'
}

/** Whether a new job would wait for itself. The queued jobs have no cycle, so only the new job can close one. */
export function hasDependencyCycle(
  jobId: string,
  dependsOn: string[],
  queue: ReadonlyMap<string, Pick<Job, 'dependsOn'>>,
): boolean {
  const reached = new Set(dependsOn)
  // A Set's loop also visits ids that are added while it runs, so this follows all indirect dependencies.
  for (const id of reached) for (const next of queue.get(id)?.dependsOn ?? []) reached.add(next)
  return reached.has(jobId)
}
