import type { ReactNode } from 'react'

/** The game has everything below the title bar, and that is shown only with F11. */
export const WebEmulatorPlayLayout = ({ children }: { children: ReactNode }) => (
  <div className="player-screen">{children}</div>
)
