import { useEffect, useEffectEvent, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { SERVICE_SILENT } from './channelErrors'
import type { KeyedLoader, KeyedLoadOptions, KeyedLoadState } from './keyedLoader'
import { useAnswerWait } from './useAnswerWait'

export interface Loaded<Value> extends KeyedLoadState<Value> {
  retry(): void
}

export type LoadedOptions = Pick<KeyedLoadOptions, 'maxAgeMs'>

export function useLoaded<Value>(loader: KeyedLoader<void, Value>): Loaded<Value>
export function useLoaded<Value, Key>(
  loader: KeyedLoader<Key, Value>,
  key: Key | null,
  options?: LoadedOptions,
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
  options?: LoadedOptions,
): Loaded<Value> {
  const { states, retry } = useLoadedAll(loader, key === null ? NO_KEYS : [key as Key], options)
  return { ...(states[0] ?? { isLoading: false }), retry }
}

const NO_KEYS: never[] = []

/** As `useLoaded`, for several keys of one loader. `retry` asks for those that have failed. */
export function useLoadedAll<Value, Key>(
  loader: KeyedLoader<Key, Value>,
  keys: Key[],
  { maxAgeMs = 0 }: LoadedOptions = {},
): { states: KeyedLoadState<Value>[]; retry(): void } {
  const statesHeld = useStates(loader, keys)
  const [attempt, setAttempt] = useState(0)
  const hasFailed = statesHeld.some(({ error }) => error !== undefined)
  const { isLate, isGivenUp } = useAnswerWait({
    isWaiting: statesHeld.some(isUnknown),
    hasFailed,
    attempt: `${attempt} ${JSON.stringify(keys)}`,
    onBack: () => overdueLoad(),
  })

  const load = (options: KeyedLoadOptions, isWanted: (state: KeyedLoadState<Value>) => boolean = () => true) => {
    for (const [at, key] of keys.entries()) {
      // The loader has logged the failure, and the screen shows it.
      if (isWanted(statesHeld[at]!)) loader.load(key, options).catch(() => undefined)
    }
  }
  // An answer that was under way when the connection broke may never come.
  const overdueLoad = () => load({ force: true }, (state) => state.error !== undefined || (isLate && isUnknown(state)))
  const keysLoad = useEffectEvent(() => load({ maxAgeMs }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: keys with the same text are the same.
  useEffect(() => keysLoad(), [loader, JSON.stringify(keys)])

  const retry = () => {
    setAttempt(attempt + 1)
    if (hasFailed || isLate) overdueLoad()
    else load({ force: true })
  }
  const states = useMemo(
    () => statesHeld.map((state) => (isUnknown(state) ? (isGivenUp ? UNANSWERED : LOADING) : state)),
    [statesHeld, isGivenUp],
  )
  return { states, retry }
}

const LOADING: KeyedLoadState<never> = { isLoading: true }
const UNANSWERED: KeyedLoadState<never> = { isLoading: false, error: SERVICE_SILENT }

const isUnknown = (state: KeyedLoadState<unknown>) => !('value' in state) && state.error === undefined

function useStates<Value, Key>(loader: KeyedLoader<Key, Value>, keys: Key[]): KeyedLoadState<Value>[] {
  const latest = useRef<KeyedLoadState<Value>[]>([])
  return useSyncExternalStore(loader.subscribe, () => {
    const states = keys.map(loader.stateGet)
    const isChanged =
      states.length !== latest.current.length || states.some((state, at) => state !== latest.current[at])
    if (isChanged) latest.current = states
    return latest.current
  })
}
