import { parentPort } from 'node:worker_threads'
import type { WorkerLogMessage } from './messages'

const post = (level: WorkerLogMessage['level']) => (data: string) => {
  parentPort?.postMessage({ type: 'log', level, data } satisfies WorkerLogMessage)
}

/** Writes to the core's log. Code that runs outside a worker, as in a test, logs nothing. */
export const logger = { info: post('info'), warn: post('warn'), error: post('error'), debug: post('debug') }
