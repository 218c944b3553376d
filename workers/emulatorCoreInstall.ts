import { corePackageInstall } from './packages/corePackageInstall'
import { failureTell } from './protocol/failureTell'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorCoreInstall', (input) =>
  failureTell('Core install', async () => ({ corePath: await corePackageInstall(input) }), { corePath: '' }),
)
