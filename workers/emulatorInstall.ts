/*
 * Starts the worker job `emulatorInstall`, which hands its input to `emulatorPackageInstall` by
 * way of `failureToResult`.
 */
import { emulatorPackageInstall } from './packages/emulatorPackageInstall'
import { failureToResult } from './protocol/failureToResult'
import { workerStart } from './protocol/workerStart'

void workerStart('emulatorInstall', (input) =>
  failureToResult('Emulator install', () => emulatorPackageInstall(input), { pathBase: '', pathData: null }),
)
