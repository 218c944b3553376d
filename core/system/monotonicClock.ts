import { uptime } from 'node:os'

// `uptime` is imprecise, on some systems by more than a second, so smaller differences are ignored.
const SLEEP_LEAST_MS = 5000

/**
 * The time of day, counted from the program's start with a monotonic clock: it does not jump when the computer's clock
 * is changed. The monotonic clock stops while the computer sleeps, so the difference to the system's uptime is added.
 */
export function monotonicClock(runMs = () => performance.now(), uptimeSeconds = uptime): () => number {
  const startedAt = Date.now()
  const runStart = runMs()
  const uptimeStart = uptimeSeconds()
  let sleptMs = 0
  return () => {
    const ranMs = runMs() - runStart
    const missingMs = (uptimeSeconds() - uptimeStart) * 1000 - ranMs
    if (missingMs > sleptMs + SLEEP_LEAST_MS) sleptMs = missingMs
    return startedAt + ranMs + sleptMs
  }
}
