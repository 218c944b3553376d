// Adding and starting jobs needs objects of the core, so from the page only the questions are of use.
export interface SchedulerCalls {
  jobAdd(interval: unknown, task: unknown, options: unknown): Promise<unknown>
  jobStart(job: unknown): Promise<void>
  jobStatus(id: string): Promise<string>
  anyTasksRunning(): Promise<boolean>
}
