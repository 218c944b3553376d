// Who has to go through the first-run wizard before he sees his library.
import { OsType } from '../../../common/enumerations'
import { accountStoreRegister } from '../account/accountStores'
import { useUserEmulatorStore } from '../emulators/UserEmulatorStore'

let isLeft = false
accountStoreRegister(() => {
  isLeft = false
})

/** The player looks after his emulators himself: an install that broke off no longer leads him into the wizard. */
export function firstRunLeave(): void {
  isLeft = true
}

/** The in-app emulator without a core runs nothing: the program was closed before the wizard had installed any. */
export function isFirstRun(): boolean {
  const { isLoaded, userEmulators } = useUserEmulatorStore.getState()
  if (!isLoaded) return false
  const emulatorsUsable = userEmulators.filter(({ os, cores }) => os !== OsType.WEB || cores.length > 0)
  return userEmulators.length === 0 || (emulatorsUsable.length === 0 && !isLeft)
}
