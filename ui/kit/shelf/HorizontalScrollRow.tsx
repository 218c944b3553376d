import { ChevronLeft, ChevronRight } from 'lucide-react'
import {
  type CSSProperties,
  type FocusEvent,
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { focusHolder } from '../../input/focusSteering'
import type { GlideToken } from '../glide'
import { smoothScrollBy } from './smoothScrollBy'

export interface ShelfItem {
  id: string | number
  content: ReactNode
}

interface HorizontalScrollRowProps {
  title?: string
  items: readonly ShelfItem[]
  /** In pixels, as all sizes here. */
  itemWidth?: number
  gap?: number
  /** Before the first and after the last item. */
  edgePadding?: number
  /** At the end of the title's line. */
  trailing?: ReactNode
  className?: string
}

const ITEMS_PER_STEP = 4
const WIDTH_PER_STEP = 0.95

/** One line of items of the same width, with a button at each end that leads on. Nothing without items. */
export function HorizontalScrollRow({ items, ...row }: HorizontalScrollRowProps) {
  return items.length > 0 && <Row items={items} {...row} />
}

function Row({
  title,
  items,
  itemWidth = 220,
  gap = 16,
  edgePadding = 0,
  trailing,
  className = '',
}: HorizontalScrollRowProps) {
  const trackRef = useRef<HTMLDivElement>(null)
  const glide = useRef<GlideToken>(undefined)
  const [canScrollLeft, setCanScrollLeft] = useState(false)
  const [canScrollRight, setCanScrollRight] = useState(false)

  const ends = useCallback(() => {
    const track = trackRef.current
    if (!track) return
    setCanScrollLeft(track.scrollLeft > 0)
    // At the end of the shelf a fraction of a pixel may be left.
    setCanScrollRight(track.scrollLeft < track.scrollWidth - track.clientWidth - 1)
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: other items have another length.
  useLayoutEffect(() => {
    ends()
    return () => {
      if (glide.current) glide.current.cancelled = true
    }
  }, [items, ends])
  useEffect(() => {
    const observer = new ResizeObserver(ends)
    observer.observe(trackRef.current!)
    return () => observer.disconnect()
  }, [ends])

  const focusHandlers = useFocusHandlers(trackRef, items)

  const step = (direction: 1 | -1) => {
    const track = trackRef.current
    if (!track) return
    if (glide.current) glide.current.cancelled = true
    glide.current = { cancelled: false }
    const length = Math.max(ITEMS_PER_STEP * (itemWidth + gap), WIDTH_PER_STEP * track.clientWidth)
    smoothScrollBy(track, direction * length, glide.current)
    requestAnimationFrame(ends)
  }

  return (
    <section className={`kit-shelf ${className}`} aria-label={title}>
      {(title || trailing) && (
        <header className="kit-shelf-header">
          {title && <h2 className="kit-shelf-title">{title}</h2>}
          {trailing}
        </header>
      )}
      <div className="kit-shelf-area" data-left={canScrollLeft || undefined} data-right={canScrollRight || undefined}>
        <div
          ref={trackRef}
          className="kit-shelf-track"
          style={{ gap, '--shelf-edge': `${edgePadding}px` } as CSSProperties}
          onScroll={ends}
          {...focusHandlers}
        >
          {items.map(({ id, content }) => (
            <div key={id} className="shrink-0" style={{ width: itemWidth }}>
              {content}
            </div>
          ))}
        </div>
        {canScrollLeft && (
          <button
            type="button"
            tabIndex={-1}
            data-pointer-only
            aria-label="Scroll left"
            className="kit-shelf-arrow"
            onClick={() => step(-1)}
          >
            <ChevronLeft size={36} aria-hidden />
          </button>
        )}
        {canScrollRight && (
          <button
            type="button"
            tabIndex={-1}
            data-pointer-only
            aria-label="Scroll right"
            className="kit-shelf-arrow"
            onClick={() => step(1)}
          >
            <ChevronRight size={36} aria-hidden />
          </button>
        )}
      </div>
    </section>
  )
}

/** When the item that has the focus goes away, the one that takes its place gets it. For players without a mouse. */
function useFocusHandlers(trackRef: RefObject<HTMLElement | null>, items: readonly ShelfItem[]) {
  const focusIndex = useRef<number | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: only other items can take the focus away.
  useLayoutEffect(() => {
    if (focusIndex.current === null || focusHolder()) return
    const cells = trackRef.current?.children
    const cell = cells?.[Math.min(focusIndex.current, cells.length - 1)]
    cell?.querySelector('button')?.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
  }, [items])

  return {
    onFocus: ({ target, currentTarget }: FocusEvent) => {
      const index = [...currentTarget.children].findIndex((cell) => cell.contains(target))
      focusIndex.current = target.matches(':focus-visible') ? index : null
    },
    onBlur: () => {
      focusIndex.current = null
    },
  }
}
