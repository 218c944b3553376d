// CPU and memory use of the browser's processes, and a check whether the GPU process has crashed.
import { EventEmitter } from 'node:events'
import type { BrowserProcess } from '../browser/BrowserProcess'
import type { DesktopEvents, ProcessMetric } from '../Desktop'
import { workingSetsGet } from './workingSetsGet'

interface ProcessInfo {
  type: string
  id: number
  /** CPU seconds since its start. */
  cpuTime: number
}

// The protocol has no event for the end of a process.
const CHECK_INTERVAL_MS = 10_000

export class ProcessWatch extends EventEmitter<Pick<DesktopEvents, 'childProcessGone'>> {
  private readonly lastTimes = new Map<number, { cpuTime: number; at: number }>()
  private readonly timer: NodeJS.Timeout
  private gpuProcessId: number | undefined

  constructor(private readonly browser: BrowserProcess) {
    super()
    this.timer = setInterval(() => this.gpuProcessCheck().catch(() => {}), CHECK_INTERVAL_MS).unref()
    browser.once('exit', () => clearInterval(this.timer))
  }

  async metricsGet(): Promise<ProcessMetric[]> {
    const own = {
      type: 'core',
      id: process.pid,
      cpuTime: process.cpuUsage().user / 1e6 + process.cpuUsage().system / 1e6,
    }
    const processes = [own, ...(await this.processesGet())]
    const workingSets = await workingSetsGet(processes.map(({ id }) => id))
    return processes.map(({ type, id, cpuTime }) => ({
      type,
      processId: id,
      workingSetKb: workingSets.get(id) ?? 0,
      cpuPercent: this.cpuPercentGet(id, cpuTime),
    }))
  }

  /** The average since the last call, or since the program's start. */
  private cpuPercentGet(id: number, cpuTime: number): number {
    const at = performance.now()
    const last = this.lastTimes.get(id) ?? { cpuTime: 0, at: 0 }
    this.lastTimes.set(id, { cpuTime, at })
    return Math.max(0, ((cpuTime - last.cpuTime) / Math.max(at - last.at, 1)) * 100_000)
  }

  private async processesGet(): Promise<ProcessInfo[]> {
    return (await this.browser.send<{ processInfo: ProcessInfo[] }>('SystemInfo.getProcessInfo')).processInfo
  }

  private async gpuProcessCheck() {
    const id = (await this.processesGet()).find(({ type }) => type === 'GPU')?.id
    const isGone = this.gpuProcessId !== undefined && id !== this.gpuProcessId
    this.gpuProcessId = id
    // The protocol does not say why it ended.
    if (isGone) this.emit('childProcessGone', { type: 'GPU', reason: 'gone', exitCode: -1 })
  }
}
