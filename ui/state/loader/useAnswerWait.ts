import { useContext, useEffect, useRef, useState } from 'react'
import { AppApiStatusContext } from '../connection/AppApiStatusProvider'

interface AnswerWaitOptions {
  /** There is nothing to show yet. */
  isWaiting: boolean
  hasFailed: boolean
  /** Tells one wait from the next. */
  attempt: string
  /** Called when the service is back, to ask again for what is overdue. */
  onBack: () => void
}

interface AnswerWait {
  /** The answer is overdue. */
  isLate: boolean
  /** It is, and the service is out of reach: nobody should wait any longer. */
  isGivenUp: boolean
}

/** After this time without an answer, the player is told when the service is out of reach. */
const PATIENCE_MS = 4000

export const SERVICE_SILENT = 'The online service does not answer.'

/** Watches over a load that a screen waits for. */
export function useAnswerWait({ isWaiting, hasFailed, attempt, onBack }: AnswerWaitOptions): AnswerWait {
  const { apiIsOnline, refreshApiStatus } = useContext(AppApiStatusContext) ?? {}
  const isLate = useIsLate(isWaiting, attempt)
  const latestOnBack = useRef(onBack)
  latestOnBack.current = onBack

  useEffect(() => {
    if (apiIsOnline) latestOnBack.current()
  }, [apiIsOnline])
  // The title bar shows what the failure means without waiting for its next check.
  useEffect(() => {
    if (hasFailed || isLate) void refreshApiStatus?.()
  }, [hasFailed, isLate, refreshApiStatus])

  return { isLate, isGivenUp: isLate && apiIsOnline === false }
}

/** Whether the player has waited long; begins anew with every other `attempt`. */
function useIsLate(isWaiting: boolean, attempt: string): boolean {
  const [attemptLate, setAttemptLate] = useState<string | null>(null)
  useEffect(() => {
    if (!isWaiting) return
    const timer = setTimeout(() => setAttemptLate(attempt), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [isWaiting, attempt])
  return isWaiting && attemptLate === attempt
}
