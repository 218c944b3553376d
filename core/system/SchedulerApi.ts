// The core's periodic work: named tasks, each driven by an interval job.
import { loggerGet } from './LoggerApi'

export interface JobInterval {
  seconds: number
  runImmediately: boolean
}

export interface JobOptions {
  id: string
  /** Skips a turn that comes while the last run is still under way. */
  preventOverrun: boolean
}

export class SchedulerTask {
  private running = false

  constructor(
    readonly id: string,
    private readonly work: () => Promise<unknown>,
  ) {}

  isRunning(): boolean {
    return this.running
  }

  async run(): Promise<void> {
    this.running = true
    try {
      await this.work()
    } finally {
      this.running = false
    }
  }
}

export class IntervalJob {
  private timer: NodeJS.Timeout | null = null

  constructor(
    readonly interval: JobInterval,
    readonly task: SchedulerTask,
    readonly options: JobOptions,
  ) {}

  get status(): 'running' | 'stopped' {
    return this.timer ? 'running' : 'stopped'
  }

  start() {
    if (this.timer) return
    this.timer = setInterval(() => this.openQueued(), this.interval.seconds * 1000)
    if (this.interval.runImmediately) this.openQueued()
  }

  private openQueued() {
    if (this.options.preventOverrun && this.task.isRunning()) return
    // The next turn tries again.
    this.task.run().catch((error) => loggerGet().error(`[SCHEDULER] ${this.options.id} failed: ${error}`))
  }
}

export class SchedulerApi {
  private readonly tasks = new Map<string, SchedulerTask>()
  private readonly jobs = new Map<string, IntervalJob>()

  asyncTaskCreate(id: string, work: () => Promise<unknown>): SchedulerTask {
    const task = new SchedulerTask(id, work)
    this.tasks.set(id, task)
    return task
  }

  jobAdd(interval: JobInterval, task: SchedulerTask, options: JobOptions): IntervalJob {
    const job = new IntervalJob(interval, task, options)
    this.jobs.set(options.id, job)
    return job
  }

  jobStart(job: IntervalJob) {
    job.start()
  }

  jobStatus(id: string): string {
    const job = this.jobs.get(id)
    if (!job) throw new Error(`Job with ID ${id} not found`)
    return job.status
  }

  taskStatus(id: string): string {
    const task = this.tasks.get(id)
    if (!task) throw new Error(`Task with ID ${id} not found`)
    return task.isRunning() ? 'running' : 'not running'
  }

  anyTasksRunning(): boolean {
    return [...this.tasks.values()].some((task) => task.isRunning())
  }
}
