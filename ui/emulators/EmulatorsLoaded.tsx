import type { ReactNode } from 'react'
import { useUserEmulatorStore } from '../state/emulators/UserEmulatorStore'
import { EmulatorsUnknown } from './EmulatorsUnknown'

/** Shows its children once the emulator store has loaded, and a failure with "Try again" when it could not. */
export function EmulatorsLoaded({ children }: { children: () => ReactNode }) {
  const isLoaded = useUserEmulatorStore((state) => state.isLoaded)
  return isLoaded ? children() : <EmulatorsUnknown />
}
