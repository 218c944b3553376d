import { createContext, useContext } from 'react'
import type { ChallengeSession } from './ChallengeSession'

export const ChallengeSessionContext = createContext<ChallengeSession | undefined>(undefined)

/** The session of the stage that is being played; undefined outside one. */
export const useChallengeSession = () => useContext(ChallengeSessionContext)
