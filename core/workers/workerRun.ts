import { Worker } from 'node:worker_threads'
import { loggerGet } from '../logger/LoggerApi'

interface WorkerMessage {
  type?: string
  level?: 'info' | 'warn' | 'error'
  data?: unknown
}

/**
 * Runs a worker script for one result: its first message that is no log line. A worker that ends without one has
 * failed, whatever its exit code says. The owner's name stands in the log.
 */
export function workerRun<Result>(owner: string, script: string, input: unknown): Promise<Result> {
  const logger = loggerGet()
  return new Promise((resolve, reject) => {
    const worker = new Worker(script, { workerData: input })
    worker.on('message', (message: WorkerMessage) => {
      if (message?.type === 'log') logger[message.level ?? 'info'](String(message.data))
      else resolve(message as Result)
    })
    worker.on('error', (error) => {
      logger.error(`${owner} worker error: ${error.message}`)
      reject(error)
    })
    worker.on('exit', (code) => {
      if (code !== 0) logger.error(`${owner} worker exit code: ${code}`)
      reject(new Error(`${owner} worker exit code ${code}`))
    })
  })
}
