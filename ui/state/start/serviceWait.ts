import { SERVICE_FAILURE_FALLBACK, type ServiceFailure } from '../../../common/serviceAnswer'

// A start waits 15 s in all. The core may have used 5 s of them for its update policy before it opened the window.
const WAIT_LIMIT_MS = 8000

let endsAt = 0

/** Begins the time that the player waits for the service at most: from a start or a sign-in to the first screen. */
export function serviceWaitBegin(): void {
  endsAt = performance.now() + WAIT_LIMIT_MS
}

/** The answer of the service, or `SERVICE_FAILURE_FALLBACK` when the time is over first. */
export function serviceWait<Answer>(answer: Promise<Answer>): Promise<Answer | ServiceFailure> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => resolve(SERVICE_FAILURE_FALLBACK), endsAt - performance.now())
    answer.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
