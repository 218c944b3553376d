import { SERVICE_FAILURE_FALLBACK, type ServiceFailure } from '../../../common/serviceAnswer'

// With the 5 s that the core waits before it opens the window, and what both need to start, 15 s in all.
const WAIT_LIMIT_MS = 8000

let endsAt = 0

/** Begins the time that the player waits for the service at most: from a start or a sign-in to the first screen. */
export function serviceWaitBegin(): void {
  endsAt = performance.now() + WAIT_LIMIT_MS
}

/** The answer, or the failure of a service that cannot be reached when the time is over before. */
export function serviceWait<Answer>(answer: Promise<Answer>): Promise<Answer | ServiceFailure> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => resolve(SERVICE_FAILURE_FALLBACK), endsAt - performance.now())
    answer.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
