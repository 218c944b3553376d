import { workerData } from 'node:worker_threads'
import { inputRead } from './inputRead'
import { resultSend } from './resultSend'
import type { WorkerInput, WorkerName, WorkerResult } from './WorkerJobs'

/** Runs a worker job once: its input in, its one result out. What it throws fails the call that waits for it. */
export async function workerStart<Name extends WorkerName>(
  _name: Name,
  run: (input: WorkerInput<Name>) => WorkerResult<Name> | Promise<WorkerResult<Name>>,
) {
  resultSend(await run(inputRead(workerData) as WorkerInput<Name>))
}
