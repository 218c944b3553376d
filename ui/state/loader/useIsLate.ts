import { useEffect, useState } from 'react'

/** Whether something has been going on for longer than `patienceMs`. Every other `attempt` begins anew. */
export function useIsLate(isGoingOn: boolean, patienceMs: number, attempt = ''): boolean {
  const [attemptLate, setAttemptLate] = useState<string | null>(null)
  useEffect(() => {
    if (!isGoingOn) return setAttemptLate(null)
    const timer = setTimeout(() => setAttemptLate(attempt), patienceMs)
    return () => clearTimeout(timer)
  }, [isGoingOn, patienceMs, attempt])
  return isGoingOn && attemptLate === attempt
}
