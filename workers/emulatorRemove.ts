/*
 * Starts the worker job `emulatorRemove`, which passes just the `emulatorPath` of its input to
 * `emulatorFolderRemove`.
 */
import { emulatorFolderRemove } from './packages/filesRemove'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorRemove', ({ emulatorPath }) =>
  failureToResult('Emulator remove', () => emulatorFolderRemove(emulatorPath), {}),
)
