import { uptime } from 'node:os'

// The second clock is less precise than this, on some systems by more than a second.
const SLEEP_LEAST_MS = 5000

/**
 * The time of day as it goes on from the program's start: it never jumps when the computer's clock is set. The exact
 * clock behind it stands still while the computer sleeps, so it is put forward by what the system's uptime has more.
 */
export function steadyClock(runMs = () => performance.now(), uptimeSeconds = uptime): () => number {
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
