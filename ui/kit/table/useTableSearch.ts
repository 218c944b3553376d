import { useEffect, useRef } from 'react'
import { useFormContext } from 'react-hook-form'
import { useTableQueryField } from './useTableQueryField'

const TYPING_PAUSE_MS = 500

/** A text that filters the list, taken over as soon as the player pauses typing. */
export function useTableSearch(name: string) {
  const { setValue } = useFormContext()
  const { queryValue, queryValueSet } = useTableQueryField(name)
  const textAtStart = useRef(String(queryValue ?? ''))
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a search under way belongs to the name it was typed for.
  useEffect(() => () => clearTimeout(timer.current), [name])

  const searchAfterPause = (text: string) => {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => {
      setValue(name, text)
      queryValueSet(text)
    }, TYPING_PAUSE_MS)
  }
  return { textAtStart: textAtStart.current, searchAfterPause }
}
