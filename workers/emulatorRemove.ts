import { emulatorFolderRemove } from './packages/filesRemove'
import { failureTell } from './protocol/failureTell'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorRemove', ({ emulatorPath }) =>
  failureTell('Emulator remove', () => emulatorFolderRemove(emulatorPath), {}),
)
