import type { Id, LaunchCore, LaunchEmulator } from '../../../common/records'
import { isVantorWebEmulator } from '../emulatorKinds'

/** A core of the in-app emulator counts as installed only when its path is a ".wasm" file. */
export function installedCoreOf(coreId: Id, userEmulator: LaunchEmulator): LaunchCore | undefined {
  const isInApp = isVantorWebEmulator(userEmulator)
  return userEmulator.cores.find(
    (core) => core.coreId === coreId && (!isInApp || core.path.toLowerCase().endsWith('.wasm')),
  )
}
