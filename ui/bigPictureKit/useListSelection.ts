import { useEffect, useRef } from 'react'
import type { InputAction } from '../input/InputBus'
import { useSelectedIndex } from './useSelectedIndex'
import { scrollTopFor, topWithin, useSmoothScroll } from './useSmoothScroll'

interface ListSelectionOptions {
  count: number
  initialIndex?: number | (() => number)
  /** How many entries L1 and R1 move. Without it, the screen handles these buttons. */
  page?: number
}

export type ListSelection = ReturnType<typeof useListSelection>

const MARGIN = 12

/**
 * The selection in a list whose entries stand below each other. `actionHandle` returns whether the action was a move in the
 * list. The selected entry, which is that child of the element with `listRef`, stays in view.
 */
export function useListSelection({ count, initialIndex, page }: ListSelectionOptions) {
  const [selectedIndex, select, selectedGet] = useSelectedIndex(count, initialIndex)
  const listRef = useRef<HTMLDivElement>(null)
  const scrollTo = useSmoothScroll(listRef)
  const isShown = useRef(false)
  useEffect(() => {
    const list = listRef.current
    const entry = list?.children[selectedIndex] as HTMLElement | undefined
    if (!list || !entry) return
    const top = topWithin(list, entry)
    // The list opens with the selected entry in its middle, and glides only from there.
    if (!isShown.current) list.scrollTop = top - (list.clientHeight - entry.offsetHeight) / 2
    else scrollTo(selectedIndex === 0 ? 0 : scrollTopFor(list, top, top + entry.offsetHeight, MARGIN))
    isShown.current = true
  }, [selectedIndex, scrollTo])

  const actionHandle = (action: InputAction): boolean => {
    const step = { moveUp: -1, moveDown: 1, tabPrev: page && -page, tabNext: page }[action as string]
    if (step === undefined) return false
    select(Math.max(0, Math.min(count - 1, selectedGet() + step)))
    return true
  }
  return { selectedIndex, select, listRef, actionHandle }
}
