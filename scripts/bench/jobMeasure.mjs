import { deserialize } from 'node:v8'
import { Worker } from 'node:worker_threads'

/** A worker job's result, and the time from the start of its thread until the result was there. */
export async function jobMeasure(script, input) {
  const startedAt = performance.now()
  const worker = new Worker(script, { workerData: input })
  const lists = {}
  const result = await new Promise((resolve, reject) => {
    worker.on('message', ({ type, name, pieces, ...message }) => {
      if (type === 'list') lists[name] = pieces.flatMap((piece) => deserialize(piece))
      else if (!type) resolve(message)
    })
    worker.on('error', reject)
  })
  return { result: { ...result, ...lists }, milliseconds: performance.now() - startedAt }
}
