import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { ipcErrorMessage } from './channelErrors'

export interface KeyedLoadOptions {
  /** An answer that is older is asked for anew. Without it, what is held is never too old. */
  maxAgeMs?: number
  /** Asks anew whatever is held or under way, as is needed after a change. */
  force?: boolean
}

export interface KeyedLoadState<Value> {
  isLoading: boolean
  /** Missing until the first answer; the last good answer stays while a new load runs or fails. */
  value?: Value
  /** The failure of the latest load, for the player to read. */
  error?: string
}

export interface KeyedLoader<Key, Value> {
  /** Returns what is held or under way, else asks. Rejects when the load fails or the account changes meanwhile. */
  load(key: Key, options?: KeyedLoadOptions): Promise<Value>
  /** What is held of a key, without loading it. The same object until something of it changes. */
  stateGet(key: Key): KeyedLoadState<Value>
  /** Puts in what the UI knows already, such as a record that the player has just saved. */
  valueSet(key: Key, value: Value): void
  /** Calls back at every change of any key, until the returned function is called. */
  subscribe(onChange: () => void): () => void
  /**
   * After a change at the service: the next load asks anew, and what is held is shown until it has answered. What is under
   * way is asked for again at once, as a screen may be waiting for it.
   */
  outdate(): void
  /** Asks anew for everything that is held or under way, as when a screen that stays open shows it. */
  reload(): void
  /** Forgets everything; answers under way reach their callers and are not kept. */
  clear(): void
}

interface Entry<Value, Key> {
  key: Key
  state: KeyedLoadState<Value>
  pending?: Promise<Value>
  loadedAt: number
}

const NOTHING_HELD: KeyedLoadState<never> = { isLoading: false }

/**
 * Loads things by key and holds them: callers that come while a load is under way share it, of several loads of one key
 * only the latest counts, and a change of account empties the loader. Screens show its things with `useLoaded`. The log
 * has every failure, after `failureText`.
 */
export function keyedLoaderCreate<Value, Key = void>(
  failureText: string,
  fetch: (key: Key) => Promise<Value>,
): KeyedLoader<Key, Value> {
  const entries = new Map<string, Entry<Value, Key>>()
  const listeners = new Set<() => void>()
  const keyText = (key: Key) => JSON.stringify(key) ?? ''
  const entryOf = (key: Key): Entry<Value, Key> => {
    const entry = entries.get(keyText(key)) ?? { key, state: NOTHING_HELD, loadedAt: Number.NEGATIVE_INFINITY }
    entries.set(keyText(key), entry)
    return entry
  }
  const stateSet = (entry: Entry<Value, Key>, state: KeyedLoadState<Value>) => {
    entry.state = state
    for (const listener of [...listeners]) listener()
  }
  const valueHold = (entry: Entry<Value, Key>, value: Value) => {
    entry.pending = undefined
    entry.loadedAt = Date.now()
    stateSet(entry, { isLoading: false, value })
  }
  const clear = () => {
    entries.clear()
    for (const listener of [...listeners]) listener()
  }
  accountStoreRegister(clear)

  function start(key: Key): Promise<Value> {
    const isCurrentAccount = accountGuard()
    const entry = entryOf(key)
    const isLatest = () => entries.get(keyText(key)) === entry && entry.pending === pending
    const pending: Promise<Value> = fetch(key).then(
      (value) => {
        if (!isCurrentAccount()) throw new Error('The account has changed.')
        if (isLatest()) valueHold(entry, value)
        return value
      },
      (error: unknown) => {
        if (isLatest()) {
          console.error(`${failureText}:`, ...(key === undefined ? [] : [key]), error)
          entry.pending = undefined
          stateSet(entry, { ...entry.state, isLoading: false, error: ipcErrorMessage(error) })
        }
        throw error
      },
    )
    entry.pending = pending
    stateSet(entry, { ...entry.state, isLoading: true, error: undefined })
    return pending
  }
  /** The loader logs a failure, and what is held stays. */
  const restart = ({ key }: Entry<Value, Key>) => void start(key).catch(() => undefined)

  return {
    load(key, { maxAgeMs = Number.POSITIVE_INFINITY, force = false } = {}) {
      const entry = entryOf(key)
      if (force) return start(key)
      if (entry.pending) return entry.pending
      const isHeld = 'value' in entry.state && entry.state.error === undefined
      return isHeld && Date.now() - entry.loadedAt < maxAgeMs ? Promise.resolve(entry.state.value as Value) : start(key)
    },
    stateGet: (key) => entries.get(keyText(key))?.state ?? NOTHING_HELD,
    valueSet: (key, value) => valueHold(entryOf(key), value),
    subscribe: (listener) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    outdate() {
      for (const entry of [...entries.values()]) {
        entry.loadedAt = Number.NEGATIVE_INFINITY
        if (entry.pending) restart(entry)
      }
    },
    reload() {
      for (const entry of [...entries.values()]) if (entry.pending || 'value' in entry.state) restart(entry)
    },
    clear,
  }
}
