import { type CSSProperties, type ReactNode, useRef } from 'react'
import { useElementSize } from '../kit/useElementSize'
import { BP_CARD_GAP, BP_GRID_MARGIN } from './gridMetrics'
import { BigPictureSectionTitle } from './headings'

interface RowOffsetOptions {
  cardWidth: number
  selectedIndex: number
  /** Cells in the row, its last tile included. */
  count: number
  trackWidth: number
}

/** How far a row is shifted, so that the selected card stands in the middle and the row ends at the edges. */
export function rowScrollOffset({ cardWidth, selectedIndex, count, trackWidth }: RowOffsetOptions): number {
  const step = cardWidth + BP_CARD_GAP
  const contentWidth = count * step - BP_CARD_GAP
  const wanted = -(BP_GRID_MARGIN.x + selectedIndex * step + cardWidth / 2 - trackWidth / 2)
  const last = Math.min(0, trackWidth - contentWidth - 2 * BP_GRID_MARGIN.x)
  return Math.min(0, Math.max(last, wanted))
}

interface RowTrackProps {
  title: string
  meta?: string
  trailing?: ReactNode
  /** In pixels, the same for all cards. */
  cardWidth: number
  selectedIndex: number
  /** The cards, and the tile that leads on. */
  children: ReactNode[]
}

/** One line of cards that slides below the selected one. */
export function RowTrack({ title, meta, trailing, cardWidth, selectedIndex, children }: RowTrackProps) {
  const ref = useRef<HTMLDivElement>(null)
  const trackWidth = useElementSize(ref)?.width ?? 0
  // A row that appears stands where it belongs. It slides only after the selection has moved.
  const firstIndex = useRef(selectedIndex)
  const isSliding = useRef(false)
  if (selectedIndex !== firstIndex.current) isSliding.current = true
  const count = children.length
  const offset = rowScrollOffset({ cardWidth, selectedIndex, count, trackWidth })
  return (
    <section aria-label={title}>
      <BigPictureSectionTitle title={title} meta={meta} trailing={trailing} />
      <div
        ref={ref}
        className="bp-row"
        data-left={selectedIndex > 0 || undefined}
        data-right={selectedIndex < count - 1 || undefined}
      >
        <div
          className="bp-row-track"
          data-sliding={isSliding.current || undefined}
          style={{ gap: BP_CARD_GAP, transform: `translateX(${offset}px)` }}
        >
          {children}
        </div>
      </div>
    </section>
  )
}

interface LoadingCardsProps extends Pick<CSSProperties, 'width' | 'height' | 'aspectRatio'> {
  count: number
}

/** In the place of cards that are on their way, as children of a row. */
export const loadingCards = ({ count, ...size }: LoadingCardsProps): ReactNode[] =>
  Array.from({ length: count }, (_, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: they are all the same.
    <div key={`loading ${at}`} className="kit-skeleton shrink-0" style={size} />
  ))
