import { useCallback, useRef, useState } from 'react'

/**
 * State that an input handler can read back at once. Two actions may come within one frame, and the second must start
 * from where the first has led, before React has drawn anything.
 */
export function useLiveState<Value>(initial: Value | (() => Value)) {
  const [value, setValue] = useState(initial)
  const latest = useRef(value)
  const set = useCallback((next: Value) => {
    latest.current = next
    setValue(() => next)
  }, [])
  const get = useCallback(() => latest.current, [])
  return [value, set, get] as const
}
