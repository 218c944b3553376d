import { accountGuard, accountStoreRegister } from '../account/accountStores'
import { ipcErrorMessage } from './channelErrors'

export interface KeyedLoadOptions {
  /** Asks anew, even while an answer is held or under way. */
  force?: boolean
}

export interface KeyedLoadState<Value> {
  isLoading: boolean
  /** Missing until the first answer; the last good answer stays while a new load runs or fails. */
  value?: Value
  /** The failure of the latest load. */
  error?: string
}

interface Entry<Value> {
  state: KeyedLoadState<Value>
  pending?: Promise<Value>
}

/**
 * Loads things by key: an answer is asked for once and then held, callers that come while it is under way share it, and
 * `onChange` tells a store what to show. Of several loads of one key only the latest counts, and after a change of
 * account everything held is forgotten and whoever still waits gets an error instead of the last player's data.
 */
export function keyedLoaderCreate<Key, Value>(
  fetch: (key: Key) => Promise<Value>,
  onChange: (key: Key, state: KeyedLoadState<Value>) => void = () => {},
) {
  const entries = new Map<string, Entry<Value>>()
  const keyText = (key: Key) => JSON.stringify(key)
  const clear = () => entries.clear()
  accountStoreRegister(clear)

  function start(key: Key): Promise<Value> {
    const isCurrentAccount = accountGuard()
    const text = keyText(key)
    const entry = entries.get(text) ?? { state: { isLoading: false } }
    entries.set(text, entry)
    const stateSet = (state: KeyedLoadState<Value>) => {
      entry.state = state
      onChange(key, state)
    }

    const request = fetch(key)
    const isLatest = () => entries.get(text) === entry && entry.pending === pending
    const pending: Promise<Value> = request.then(
      (value) => {
        if (!isCurrentAccount()) throw new Error('The account has changed.')
        if (isLatest()) {
          entry.pending = undefined
          stateSet({ isLoading: false, value })
        }
        return value
      },
      (error: unknown) => {
        if (isLatest()) {
          entry.pending = undefined
          stateSet({ ...entry.state, isLoading: false, error: ipcErrorMessage(error) })
        }
        throw error
      },
    )
    entry.pending = pending
    stateSet({ ...entry.state, isLoading: true, error: undefined })
    return pending
  }

  return {
    load(key: Key, { force = false }: KeyedLoadOptions = {}): Promise<Value> {
      const entry = entries.get(keyText(key))
      if (force || !entry) return start(key)
      if (entry.pending) return entry.pending
      return 'value' in entry.state ? Promise.resolve(entry.state.value as Value) : start(key)
    },
    /** What is held of a key, without loading it. */
    stateGet: (key: Key): KeyedLoadState<Value> => entries.get(keyText(key))?.state ?? { isLoading: false },
    /** Forgets everything held; answers under way reach their callers and are not kept. */
    clear,
  }
}
