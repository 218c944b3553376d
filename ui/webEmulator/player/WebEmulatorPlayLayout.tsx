import type { ReactNode } from 'react'
import { WebEmulatorProvider } from '../session/WebEmulatorProvider'

/** Mounts one emulator session. The game fills the window below the title bar, which is hidden until F11 is pressed. */
export const WebEmulatorPlayLayout = ({ children }: { children: ReactNode }) => (
  <WebEmulatorProvider>
    <div className="player-screen">{children}</div>
  </WebEmulatorProvider>
)
