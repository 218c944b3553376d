import { useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { AppApiStatusContext } from '../connection/AppApiStatusProvider'
import type { KeyedLoader, KeyedLoadOptions, KeyedLoadState } from './keyedLoader'

export interface Loaded<Value> extends KeyedLoadState<Value> {
  retry(): void
}

const NO_KEY: KeyedLoadState<never> = { isLoading: false }

/** After this time without an answer, the player is told when the service is out of reach. */
const PATIENCE_MS = 4000

export function useLoaded<Value>(loader: KeyedLoader<void, Value>): Loaded<Value>
export function useLoaded<Value, Key>(
  loader: KeyedLoader<Key, Value>,
  key: Key | null,
  options?: Pick<KeyedLoadOptions, 'maxAgeMs'>,
): Loaded<Value>
/**
 * Loads what a screen shows, for one key, and null while there is none yet:
 *
 *   const albumsLoader = keyedLoaderCreate('[Albums] Not loaded', async (gameId: Id) => apiListOrThrow(…))
 *   const { value, isLoading, error, retry } = useLoaded(albumsLoader, gameId)
 *
 * A screen that opens again shows at once what is held, and asks for news unless that is younger than `maxAgeMs`. What
 * has failed is asked for again when the service is back. A `value` beside an `error` is the last good one.
 */
export function useLoaded<Value, Key>(
  loader: KeyedLoader<Key, Value>,
  key?: Key | null,
  { maxAgeMs = 0 }: Pick<KeyedLoadOptions, 'maxAgeMs'> = {},
): Loaded<Value> {
  const hasKey = key !== null
  const state = useSyncExternalStore(loader.subscribe, () => (hasKey ? loader.stateGet(key as Key) : NO_KEY))
  const { apiIsOnline, refreshApiStatus } = useContext(AppApiStatusContext) ?? {}
  const hasFailed = state.error !== undefined
  const hasNothing = hasKey && !('value' in state) && !hasFailed
  const [attempt, setAttempt] = useState(0)
  const isLate = useIsLate(hasNothing, `${attempt} ${JSON.stringify(key)}`)

  const load = (options: KeyedLoadOptions) => {
    // The loader has logged the failure, and the screen shows it.
    if (hasKey) loader.load(key as Key, options).catch(() => undefined)
  }
  const latest = useRef({ load, isOverdue: false })
  latest.current = { load, isOverdue: hasFailed || isLate }

  // biome-ignore lint/correctness/useExhaustiveDependencies: keys with the same text are the same.
  useEffect(() => latest.current.load({ maxAgeMs }), [loader, JSON.stringify(key)])
  useEffect(() => {
    // An answer that was under way when the connection broke may never come.
    if (apiIsOnline && latest.current.isOverdue) latest.current.load({ force: true })
  }, [apiIsOnline])
  // The title bar shows what the failure means without waiting for its next check.
  useEffect(() => {
    if (hasFailed || isLate) void refreshApiStatus?.()
  }, [hasFailed, isLate, refreshApiStatus])

  const retry = () => {
    setAttempt(attempt + 1)
    load({ force: true })
  }
  if (isLate && apiIsOnline === false) return { isLoading: false, error: 'The online service does not answer.', retry }
  return { ...state, isLoading: state.isLoading || hasNothing, retry }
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
