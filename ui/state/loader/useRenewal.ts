import { useEffect, useEffectEvent } from 'react'
import type { KeyedLoader } from './keyedLoader'

const CHECK_MS = 1000
const RETRY_MS = 60_000

/**
 * Loads the keys anew when what is held of them ends, and then every minute until `endsAt` has changed: the service's
 * clock can be behind this computer's. Screens that show the same share one request.
 */
export function useRenewal<Key>(loader: KeyedLoader<Key, unknown>, keys: readonly Key[], endsAt: number | null): void {
  const renew = useEffectEvent((maxAgeMs: number) => {
    // The loader logs a failure, and what is held stays.
    for (const key of keys) loader.load(key, { maxAgeMs }).catch(() => undefined)
  })
  useEffect(() => {
    if (endsAt === null) return
    let askedAt = Number.NEGATIVE_INFINITY
    // Not one long timer: the computer may sleep over the end, and a timer takes no more than 24 days.
    const check = () => {
      const now = Date.now()
      if (now < endsAt || now - askedAt < RETRY_MS) return
      askedAt = now
      // Not what came with or after the end: another screen has just asked.
      renew(Math.min(now - endsAt + 1, RETRY_MS / 2))
    }
    check()
    const timer = setInterval(check, CHECK_MS)
    return () => clearInterval(timer)
  }, [endsAt])
}
