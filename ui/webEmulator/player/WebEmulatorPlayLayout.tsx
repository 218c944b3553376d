import type { ReactNode } from 'react'
import { WebEmulatorProvider } from '../session/WebEmulatorProvider'

/** One session of the in-app emulator, with all the room below the title bar, which only F11 shows here. */
export const WebEmulatorPlayLayout = ({ children }: { children: ReactNode }) => (
  <WebEmulatorProvider>
    <div className="player-screen">{children}</div>
  </WebEmulatorProvider>
)
