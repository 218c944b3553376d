/*
 * Ties a StageSession to React: the address and the emulator go in through effects, and its store
 * comes out through the context. The session itself lives outside React's state and is closed on
 * unmount.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { useSearchParams } from 'react-router'
import { useWebEmulator } from '../../webEmulator/session/WebEmulatorSession'
import { StageSession } from './StageSession'
import { ChallengeSessionContext } from './useChallengeSession'
import { useSessionBySeconds } from './useSessionBySeconds'

/** Plays the stage that the address names, in the game of the emulator session around it. */
export function ChallengeSessionProvider({ children }: { children: ReactNode }) {
  const [query] = useSearchParams()
  const [setId, stageId] = [query.get('setId'), query.get('stageId')]
  const { emulator, challengeMode, userFile, launchCore, coreWasmSha1, setEmulatorPaused } = useWebEmulator()!
  // Created in the initializer, so that renders keep the same session.
  const [session] = useState(() => new StageSession())

  useEffect(() => session.open(setId, stageId), [session, setId, stageId])
  useEffect(() => {
    // Without an emulator the session is told so, and does not keep a game that is gone.
    session.gameSet(emulator && { emulator, challengeMode, userFile, launchCore, coreWasmSha1, setEmulatorPaused })
  }, [session, emulator, challengeMode, userFile, launchCore, coreWasmSha1, setEmulatorPaused])
  // Apart from the other effects, so that a new stage or core does not close the session.
  useEffect(() => () => session.close(), [session])

  return <ChallengeSessionContext value={useSessionBySeconds(session.store)}>{children}</ChallengeSessionContext>
}
