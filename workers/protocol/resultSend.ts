import { serialize } from 'node:v8'
import { parentPort } from 'node:worker_threads'
import { listPieces } from '../../common/lists/listPieces'
import type { WorkerListMessage } from './messages'

/**
 * Sends a job's result. A long list goes ahead of it in pieces, which the core opens one after another: read in one go,
 * a large library would keep the window waiting.
 */
export function resultSend(result: object) {
  const rest: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(result)) {
    const pieces = Array.isArray(value) ? [...listPieces(value)] : []
    if (pieces.length > 1) listSend(name, pieces.map(serialize))
    else rest[name] = value
  }
  parentPort?.postMessage(rest)
}

/** Hands the bytes over: copying them would take the core as long as reading them. */
function listSend(name: string, pieces: Buffer<ArrayBuffer>[]) {
  const message: WorkerListMessage = { type: 'list', name, pieces }
  parentPort?.postMessage(
    message,
    pieces.map(({ buffer }) => buffer),
  )
}
