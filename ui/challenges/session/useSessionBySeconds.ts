import { useRef, useSyncExternalStore } from 'react'
import type { StoreApi } from 'zustand'
import type { ChallengeSession } from './ChallengeSession'
import { isTimeShort, remainingSecondsGet } from './remainingTime'

/**
 * The session changes with every picture of a run, in which the game needs the time. The screen shows whole seconds, so
 * it is drawn again only for those: each time costs a millisecond, however little has changed.
 */
export function useSessionBySeconds(store: StoreApi<ChallengeSession>): ChallengeSession {
  const shownRef = useRef(store.getState())
  return useSyncExternalStore(store.subscribe, () => {
    const now = store.getState()
    if (!isRunInSameSecond(now, shownRef.current)) shownRef.current = now
    return shownRef.current
  })
}

function isRunInSameSecond(one: ChallengeSession, other: ChallengeSession): boolean {
  const { elapsedFrames, remainingFrames, ...rest } = one
  return (
    one.state === 'running' &&
    remainingSecondsGet(remainingFrames) === remainingSecondsGet(other.remainingFrames) &&
    isTimeShort(remainingFrames) === isTimeShort(other.remainingFrames) &&
    Object.entries(rest).every(([name, value]) => other[name as keyof ChallengeSession] === value)
  )
}
