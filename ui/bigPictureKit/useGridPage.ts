import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { InputAction } from '../input/InputBus'
import type { Loaded } from '../state/loader/useLoaded'
import type { PagedListShown } from '../state/loader/usePagedList'
import { useScreenMemory, useScrollPlace } from '../state/navigation/screenPlaces'
import type { BigPictureCardGridProps } from './BigPictureCardGrid'
import { gridMoves, isGridMove } from './useGridNavigation'
import { useSelectedIndex } from './useSelectedIndex'

interface GridPageOptions {
  count: number
  /** "confirm" on a card. */
  onOpen: (index: number) => void
  /** "up" from the first row. */
  onTopLeave?: () => void
  /**
   * Where the cards come from. The page may show only some of what is there. One with pages grows as the selection comes
   * near its end.
   */
  list?: Pick<Loaded<unknown>, 'error' | 'retry'> & Partial<Pick<PagedListShown<unknown>, 'nextPage' | 'loadMore'>>
  /** Where there is more than one list on the screen. */
  name?: string
  /** For a list that the page itself remembers. */
  restored?: { selectedIndex: number; scrollOffset: number }
}

/** How many rows L1 and R1 move. */
const ROWS_PER_PAGE = 3
const ROWS_AHEAD = 2

/** What fails at once would otherwise be asked for again at every step of a player who walks through a short list. */
const RETRY_PAUSE_MS = 5000

/**
 * The selection of a page that shows one grid of cards. `gridProps` are for the `BigPictureCardGrid`, and `actionHandle`
 * returns whether the action was one for the grid. Whoever comes back to the page finds the card that he left.
 */
export function useGridPage({ count, onOpen, onTopLeave, list, name = 'cards', restored }: GridPageOptions) {
  const memory = useScreenMemory()
  const memoryName = `selected ${name}`
  const [selectedIndex, select, selectedGet] = useSelectedIndex(
    count,
    () => restored?.selectedIndex ?? memory.get<number>(memoryName) ?? 0,
  )
  const [columns, setColumns] = useState(6)
  const [scrollTopLeft, scrollTopSave] = useScrollPlace(name)
  useEffect(() => memory.set(memoryName, selectedIndex), [memory, memoryName, selectedIndex])

  const isNearEnd = selectedIndex >= count - ROWS_AHEAD * columns
  const moreLoad = useEffectEvent(() => list?.loadMore?.())
  // biome-ignore lint/correctness/useExhaustiveDependencies: a further page may bring too little of what is shown, or nothing.
  useEffect(() => {
    if (isNearEnd) moreLoad()
  }, [isNearEnd, count, list?.nextPage])

  const retriedAt = useRef(Number.NEGATIVE_INFINITY)
  const actionHandle = (action: InputAction): boolean => {
    const index = selectedGet()
    const page = ROWS_PER_PAGE * columns
    // No button asks again for a list that has failed to load: moving on at its end does.
    const isMove = isGridMove(action) || action === 'tabNext'
    const isAsked =
      action === 'confirm' ? count === 0 : isMove && performance.now() > retriedAt.current + RETRY_PAUSE_MS
    if (isAsked && isNearEnd && list?.error !== undefined) {
      retriedAt.current = performance.now()
      list.retry()
    }
    if (isGridMove(action)) {
      const next = gridMoves(columns, count)[action](index)
      if (next >= 0) select(next)
      else if (action === 'moveUp') onTopLeave?.()
    } else if (action === 'tabPrev') select(Math.max(0, index - page))
    else if (action === 'tabNext') select(Math.max(0, Math.min(count - 1, index + page)))
    else if (action === 'confirm') {
      if (index < count) onOpen(index)
    } else return false
    return true
  }

  const gridProps = {
    count,
    selectedIndex,
    initialScrollTop: restored?.scrollOffset ?? scrollTopLeft,
    onMetricsChange: (metrics) => setColumns(metrics.columns),
    onVisibleRange: (_first, _last, scrollTop) => scrollTopSave(scrollTop),
  } satisfies Partial<BigPictureCardGridProps>
  return { selectedIndex, select, gridProps, actionHandle }
}
