/*
 * Starts the worker job `emulatorCoreRemove`, which hands its input to `coreFilesRemove` through
 * `failureToResult`.
 */
import { coreFilesRemove } from './packages/filesRemove'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorCoreRemove', (input) =>
  failureToResult('Core remove', () => coreFilesRemove(input), { isForeign: false }),
)
