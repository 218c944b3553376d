/*
 * Draws a collection's games as a scrolling line of years, keeping just the entries near the view
 * in the page. The games are grouped and ordered into entries, the virtualizer works out where
 * these belong, and each is placed absolutely in a list as tall as the whole. Sort order, scroll
 * place and measured heights are kept with the screen, so the timeline can reopen where it was
 * left. A click on a game passes on the order of the entries as shown.
 */
import { useVirtualizer, type VirtualItem } from '@tanstack/react-virtual'
import { ArrowDownWideNarrow, ArrowUpWideNarrow } from 'lucide-react'
import { useMemo, useRef } from 'react'
import { Tooltip } from '../../kit/Tooltip'
import type { CollectionEntry } from '../../state/collections/CollectionView'
import { useScreenMemory, useScreenState, useScrollPlace } from '../../state/navigation/screenPlaces'
import { type CollectionGameClick, gamesOrdered } from './CollectionGameGrid'
import { TimelineItem } from './TimelineItem'
import { timelineEntries, type YearOrder } from './timelineEntries'

/**
 * Used for an entry until it has been measured. Real heights differ, as an entry with several
 * systems has a further row of cards.
 */
const ITEM_HEIGHT_GUESS = 240
/** Under this name the timeline keeps the measured heights of its entries. */
const HEIGHTS = 'timelineHeights'

interface CollectionTimelineProps {
  collectionGames: CollectionEntry[]
  onGameClick: CollectionGameClick
}

/** The games of a collection by the years in which they came out. Only the entries near the view exist. */
export function CollectionTimeline({ collectionGames, onGameClick }: CollectionTimelineProps) {
  const [order, setOrder] = useScreenState<YearOrder>('yearOrder', 'oldest-first')
  // Grouping is redone when the games or the order change, not on each render that scrolling
  // causes.
  const entries = useMemo(() => timelineEntries(collectionGames, order), [collectionGames, order])
  const scrollerRef = useRef<HTMLDivElement>(null)
  const memory = useScreenMemory()
  const [initialOffset, scrollTopSave] = useScrollPlace('timeline')
  const list = useVirtualizer({
    count: entries.length,
    // The element is asked for through a function because the ref is still empty during the first
    // render.
    getScrollElement: () => scrollerRef.current,
    // Measured heights are held by key, not by index, so turning the order does not give one entry
    // the height of another. `measureElement` learns the index from the row's `data-index`, which
    // therefore has to stay on the same element as the ref.
    getItemKey: (index) => entries[index]!.key,
    estimateSize: () => ITEM_HEIGHT_GUESS,
    overscan: 4,
    initialOffset,
    // The place cannot be found again among heights that are only guessed.
    initialMeasurementsCache: memory.get<VirtualItem[]>(HEIGHTS),
  })
  // Runs on scrolling, so the scroller is there. Offset and heights are saved together because
  // 2000 pixels down means another entry once the heights differ.
  const placeSave = () => {
    scrollTopSave(scrollerRef.current!.scrollTop)
    memory.set(HEIGHTS, list.measurementsCache)
  }
  // The order is taken from the entries at the moment of the click, so the games that follow on
  // the game page match the chosen sorting.
  const gameOpen = (gameId: string, systemCode: string) =>
    onGameClick(gameId, systemCode, gamesOrdered(entries.flatMap(({ games }) => games)))

  return (
    <div ref={scrollerRef} className="h-full overflow-y-auto px-6" onScroll={placeSave}>
      <YearSortToggle
        order={order}
        onOrder={(next) => {
          // The old offset would point at unrelated years in the turned list, so the view goes
          // back to the top.
          setOrder(next)
          if (scrollerRef.current) scrollerRef.current.scrollTop = 0
        }}
      />
      <ol className="relative" style={{ height: list.getTotalSize() }}>
        {list.getVirtualItems().map(({ key, index, start }) => (
          <li
            key={key}
            ref={list.measureElement}
            data-index={index}
            className="absolute inset-x-0 top-0"
            style={{ transform: `translateY(${start}px)` }}
          >
            <TimelineItem entry={entries[index]!} onGameOpen={gameOpen} />
          </li>
        ))}
      </ol>
    </div>
  )
}

const orderNames: Record<YearOrder, string> = { 'oldest-first': 'oldest first', 'newest-first': 'newest first' }

/**
 * Label and icon tell different things: with the oldest first, the label offers 'newest first'
 * while the icon shows the present order. The hidden status line tells screen readers which order
 * now holds.
 */
function YearSortToggle({ order, onOrder }: { order: YearOrder; onOrder: (order: YearOrder) => void }) {
  const next = order === 'oldest-first' ? 'newest-first' : 'oldest-first'
  const label = `Sort by year: ${orderNames[next]}`
  const Icon = order === 'oldest-first' ? ArrowUpWideNarrow : ArrowDownWideNarrow
  return (
    <div className="sticky top-0 z-10 w-fit py-4">
      <Tooltip label={label} placement="right">
        <button
          type="button"
          aria-label={label}
          className="flex h-8 items-center gap-2 rounded-lg border border-elevated bg-base px-3 font-semibold text-steel text-xs shadow-floating hover:text-bright"
          onClick={() => onOrder(next)}
        >
          <Icon size={16} aria-hidden />
          Year
        </button>
      </Tooltip>
      <span className="sr-only" role="status">
        Currently sorted by year: {orderNames[order]}
      </span>
    </div>
  )
}
