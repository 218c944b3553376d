/*
 * Puts page content on the settings canvas inside `EmulatorsLoaded`. The content comes as a
 * function, so its elements are not built before that function is called.
 */
import { type ReactNode, useRef } from 'react'
import { useArrivalFocus } from '../../input/useArrivalFocus'
import { PageCanvas } from '../../kit/PageCanvas'
import { EmulatorsLoaded } from '../EmulatorsLoaded'
import '../emulators.css'

/** The frame of the emulator page and the core page. */
export function EmulatorPageFrame({ children }: { children: () => ReactNode }) {
  const ref = useRef<HTMLDivElement>(null)
  useArrivalFocus(ref, null)
  return (
    <PageCanvas settingsCanvas bleedRight forwardRef={ref}>
      <EmulatorsLoaded>{children}</EmulatorsLoaded>
    </PageCanvas>
  )
}
