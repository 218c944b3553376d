import { useContext, useEffect, useEffectEvent, useRef } from 'react'
import { AppApiStatusContext } from '../connection/AppApiStatusProvider'
import { useIsLate } from './useIsLate'

interface AnswerWaitOptions {
  /** There is nothing to show yet. */
  isWaiting: boolean
  hasFailed: boolean
  /** Tells one wait from the next. */
  attempt: string
  /** Called when the service is back, to ask again for what is overdue. */
  onBack: () => void
  /** It may rightly take minutes: only a service out of reach ends the wait. */
  isLongWork?: boolean
}

interface AnswerWait {
  /** The answer is overdue. */
  isLate: boolean
  /** Nobody should wait any longer: the service is out of reach, or has left this one call without an answer. */
  isGivenUp: boolean
}

/** After this time without an answer, the player is told when the service is out of reach. */
const PATIENCE_MS = 4000
/** The same when the service was out of reach already. */
const PATIENCE_OFFLINE_MS = 1000
/** A service that answers everybody else can still lose one call. */
const PATIENCE_ONLINE_MS = 15_000

/** Watches over a load that a screen waits for. */
export function useAnswerWait({
  isWaiting,
  hasFailed,
  attempt,
  onBack,
  isLongWork = false,
}: AnswerWaitOptions): AnswerWait {
  const { apiIsOnline, refreshApiStatus } = useContext(AppApiStatusContext) ?? {}
  const isLate = useIsLate(isWaiting, apiIsOnline === false ? PATIENCE_OFFLINE_MS : PATIENCE_MS, attempt)
  const isOverdue = useIsLate(isWaiting && !isLongWork, PATIENCE_ONLINE_MS, attempt)
  const backTell = useEffectEvent(onBack)

  const wasOnline = useRef(apiIsOnline)
  useEffect(() => {
    if (apiIsOnline && !wasOnline.current) backTell()
    wasOnline.current = apiIsOnline
  }, [apiIsOnline])
  // Asks for a check of the connection now: the title bar must not say "Sync" above a failure, nor "Offline" above what
  // has just arrived.
  const isStatusDoubtful = hasFailed || isLate ? apiIsOnline !== false : !isWaiting && apiIsOnline === false
  useEffect(() => {
    if (isStatusDoubtful) void refreshApiStatus?.()
  }, [isStatusDoubtful, refreshApiStatus])

  return { isLate, isGivenUp: isOverdue || (isLate && apiIsOnline === false) }
}
