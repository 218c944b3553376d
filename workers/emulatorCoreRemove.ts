import { coreFilesRemove } from './packages/filesRemove'
import { failureTell } from './protocol/failureTell'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorCoreRemove', ({ corePath, coreOs }) =>
  failureTell('Core remove', () => coreFilesRemove(corePath, coreOs), {}),
)
