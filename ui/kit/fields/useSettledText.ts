import { useEffect, useState } from 'react'

/** The text of a search, once the player has paused typing. The function takes it at once. */
export function useSettledText(text: string, delayMs = 250): [settled: string, settle: () => void] {
  const [settled, setSettled] = useState(text)
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), delayMs)
    return () => clearTimeout(timer)
  }, [text, delayMs])
  return [settled, () => setSettled(text)]
}
