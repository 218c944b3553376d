import { parentPort } from 'node:worker_threads'
import type { WorkerProgressMessage } from './messages'

export type ProgressSend = (current: number, total: number, isForced?: boolean) => void

/** Reports a job's progress to the core, once for each whole percent. */
export function progressSenderCreate(id: string, stage: WorkerProgressMessage['stage']): ProgressSend {
  let percentSent = -1
  return (current, total, isForced = false) => {
    const percent = total === 0 ? 0 : Math.round((current / total) * 100)
    if (percent === percentSent && !isForced) return
    percentSent = percent
    parentPort?.postMessage({ type: 'progress', id, stage, percent, current, total } satisfies WorkerProgressMessage)
  }
}

/** Reports the percent of one step, with counts where it has any. */
export const percentSenderCreate =
  (id: string, stage: WorkerProgressMessage['stage']) =>
  (percent: number, counts?: Pick<WorkerProgressMessage, 'current' | 'total'>) =>
    parentPort?.postMessage({ type: 'progress', id, stage, percent, ...counts } satisfies WorkerProgressMessage)
