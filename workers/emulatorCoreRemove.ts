import { coreFilesRemove } from './packages/filesRemove'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorCoreRemove', ({ corePath, coreOs }) =>
  failureToResult('Core remove', () => coreFilesRemove(corePath, coreOs), {}),
)
