import type { ReactNode } from 'react'
import { trackerRomPatchProfilesGet } from '../../trackers/trackerRegistry'
import { WebEmulatorProvider } from '../../webEmulator/session/WebEmulatorProvider'

const romPatchProfiles = trackerRomPatchProfilesGet()

/** Mounts one emulator session. The game fills the window below the title bar, which is hidden until F11 is pressed. */
export const WebEmulatorPlayLayout = ({ children }: { children: ReactNode }) => (
  <WebEmulatorProvider romPatchProfiles={romPatchProfiles}>
    <div className="player-screen">{children}</div>
  </WebEmulatorProvider>
)
