import { serialize } from 'node:v8'
import { parentPort } from 'node:worker_threads'
import { listChunks } from '../../common/lists/listChunks'
import type { WorkerListMessage } from './messages'

/**
 * Sends a job's result. Long lists are sent before it, packed in pieces that the core unpacks one by one: unpacked in
 * one go, a large library would block the core's event loop.
 */
export function resultSend(result: object) {
  const rest: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(result)) {
    const pieces = Array.isArray(value) ? [...listChunks(value)] : []
    if (pieces.length > 1) listSend(name, pieces.map(serialize))
    else rest[name] = value
  }
  parentPort?.postMessage(rest)
}

/** Transfers the memory of the pieces to the core, which is faster than copying it. */
function listSend(name: string, pieces: Buffer<ArrayBuffer>[]) {
  const message: WorkerListMessage = { type: 'list', name, pieces }
  parentPort?.postMessage(
    message,
    pieces.map(({ buffer }) => buffer),
  )
}
