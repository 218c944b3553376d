/*
 * Starts the worker job `emulatorCoreInstall`, which hands its input to `corePackageInstall` by
 * way of `failureToResult`.
 */
import { corePackageInstall } from './packages/corePackageInstall'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorCoreInstall', (input) =>
  failureToResult('Core install', () => corePackageInstall(input), { corePath: '', isForeign: false }),
)
