import type { ReactNode } from 'react'
import { WebEmulatorProvider } from '../../webEmulator/session/WebEmulatorProvider'
import { ChallengeSessionProvider } from './ChallengeSessionProvider'

/** A stage of a challenge set with the game in which it is played, over the whole window. */
export const ChallengeLayout = ({ children }: { children: ReactNode }) => (
  <WebEmulatorProvider challengeMode>
    <ChallengeSessionProvider>
      <div className="player-screen">{children}</div>
    </ChallengeSessionProvider>
  </WebEmulatorProvider>
)
