import { emulatorPackageInstall } from './packages/emulatorPackageInstall'
import { failureTell } from './protocol/failureTell'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorInstall', (input) =>
  failureTell('Emulator install', () => emulatorPackageInstall(input), { pathBase: '', pathData: null }),
)
