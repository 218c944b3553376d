// Starts the jobs of workers/, each in a thread of its own: one input goes in, one result comes back.
import { join } from 'node:path'
import { deserialize, serialize } from 'node:v8'
import { Worker, type WorkerOptions } from 'node:worker_threads'
import { listChunks } from '../../common/lists/listChunks'
import type {
  PackedInput,
  WorkerListMessage,
  WorkerLogMessage,
  WorkerProgressMessage,
} from '../../workers/protocol/messages'
import type { WorkerInput, WorkerName, WorkerResult } from '../../workers/protocol/WorkerJobs'
import { eventLoopYield } from './eventLoopYield'
import { loggerGet } from './LoggerApi'

export interface WorkerWatch {
  /** The service that runs the worker. Its name begins the error texts, or else that of the job. */
  owner?: string
  onProgress?(progress: WorkerProgressMessage): void
}

export type WorkerRun = <Name extends WorkerName>(
  name: Name,
  input: WorkerInput<Name>,
  watch?: WorkerWatch,
) => Promise<WorkerResult<Name>>

type WorkerMessage = WorkerLogMessage | WorkerProgressMessage | WorkerListMessage | { type?: undefined }

/**
 * The folder holds one script for each job. There is no time limit, but the call rejects when the worker ends without a
 * result, also with exit code 0.
 */
export function workerRunCreate(workersFolder: string): WorkerRun {
  return async (name, input, watch = {}) =>
    resultOf(workerCreate(workersFolder, name, await inputPack(input)), name, watch)
}

/** Splits the input's long lists into pieces: copying a large library at once would block the core's event loop. */
async function inputPack(input: unknown): Promise<Pick<WorkerOptions, 'workerData' | 'transferList'>> {
  const packedLists: PackedInput['packedLists'] = {}
  const transferList: ArrayBuffer[] = []
  const rest: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(input ?? {})) {
    const pieces = Array.isArray(value) ? [...listChunks(value)] : []
    if (pieces.length < 2) {
      rest[name] = value
      continue
    }
    packedLists[name] = []
    for (const piece of pieces) {
      await eventLoopYield()
      const packed = serialize(piece)
      packedLists[name].push(packed)
      transferList.push(packed.buffer)
    }
  }
  if (!transferList.length) return { workerData: input }
  return { workerData: { ...rest, packedLists } satisfies PackedInput, transferList }
}

function resultOf<Name extends WorkerName>(
  worker: Worker,
  name: Name,
  { owner, onProgress }: WorkerWatch,
): Promise<WorkerResult<Name>> {
  const logger = loggerGet()
  const who = `${owner ?? name} worker`
  return new Promise((resolve, reject) => {
    const lists: WorkerListMessage[] = []
    let isAnswered = false
    worker.on('message', (message: WorkerMessage) => {
      if (message.type === 'log') logger[message.level](message.data)
      else if (message.type === 'progress') onProgress?.(message)
      else if (message.type === 'list') lists.push(message)
      else {
        isAnswered = true
        resolve(resultComplete(message, lists) as Promise<WorkerResult<Name>>)
      }
    })
    worker.on('error', (error) => {
      logger.error(`${who} error: ${error.message}`)
      reject(new Error(error.message, { cause: error }))
    })
    worker.on('exit', (code) => {
      if (code !== 0 || !isAnswered) logger.error(`${who} exit code: ${code}`)
      reject(new Error(`${who} exit code ${code}`))
    })
  })
}

/** Puts the long lists back into the result, one piece after another. */
async function resultComplete(result: object, lists: WorkerListMessage[]): Promise<object> {
  const complete: Record<string, unknown> = { ...result }
  for (const { name, pieces } of lists) {
    const list: unknown[] = []
    for (const piece of pieces) {
      await eventLoopYield()
      list.push(...deserialize(piece))
    }
    complete[name] = list
  }
  return complete
}

// The UI can reach this through the request channel, so a name must not be able to lead to another folder.
function workerCreate(workersFolder: string, name: string, input: WorkerOptions): Worker {
  try {
    if (!/^\w+$/.test(name)) throw new Error(`There is no worker "${name}"`)
    return new Worker(join(workersFolder, `${name}.js`), input)
  } catch (error) {
    loggerGet().error(`${name} error: ${(error as Error).message}`)
    throw error
  }
}
