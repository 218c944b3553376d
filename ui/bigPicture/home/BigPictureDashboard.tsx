/*
 * Draws the dashboard's rows one below the other and keeps the selected one in view. The selection
 * comes from outside as a section id and an index; the matching row receives the index and the
 * focus, the others get 0 and no focus. A row appears as a notice, as a body of its own, or as a
 * track of cards that may end in a tile. Scrolling is checked after a change of selection and
 * again when the content changes size.
 */
import { memo, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { HappeningNowHeader } from '../../achievements/bigPicture/HappeningNowHeader'
import { BigPictureViewAllCard } from '../../bigPictureKit/BigPictureViewAllCard'
import type { DashboardRow } from '../../bigPictureKit/DashboardRow'
import { BigPictureSectionTitle } from '../../bigPictureKit/headings'
import { loadingCards, RowTrack } from '../../bigPictureKit/RowTrack'
import { scrollTopFor, useSmoothScroll } from '../../bigPictureKit/useSmoothScroll'
import type { DashboardSectionId } from '../../state/bigPicture/BigPictureRoutes'

interface BigPictureDashboardProps {
  rows: readonly DashboardRow[]
  section: DashboardSectionId
  sectionIndex: number
  isFocused: boolean
  /** Whether the page behind a row's last tile exists. */
  hasTile: (row: DashboardRow) => boolean
}

/** The rows of the first screen. The selected one stays in view. */
export function BigPictureDashboard({ rows, section, sectionIndex, isFocused, hasTile }: BigPictureDashboardProps) {
  const ref = useRef<HTMLDivElement>(null)
  const contentRef = useRef<HTMLDivElement>(null)
  const scrollTo = useSmoothScroll(ref)
  // An effect event sees the latest section, focus and rows. The observer below is created once
  // and would otherwise keep working with the values of the first render.
  const rowFollow = useEffectEvent(() => {
    const view = ref.current!
    const row = view.querySelector<HTMLElement>(`[data-section="${section}"]`)
    if (!isFocused || !row) return
    const isFirst = rows[0]?.id === section
    // The row is in view when the scroll position needed to show it is the one the view already
    // has.
    const isInView = scrollTopFor(view, row.offsetTop, row.offsetTop + row.offsetHeight) === view.scrollTop
    // The first row scrolls to the very top and not to its own edge, so that the header above it
    // shows as well. Other rows move just when they are out of view, with 16 pixels left above
    // them.
    if (isFirst) scrollTo(0)
    else if (!isInView) scrollTo(row.offsetTop - 16)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view follows the selection.
  useEffect(() => rowFollow(), [section, isFocused])
  // Rows get their height only once they have loaded and measured their cards. A layout effect ends together with the
  // elements, so that the observer never tells that they are gone.
  useLayoutEffect(() => {
    const observer = new ResizeObserver(() => rowFollow())
    // The content is observed, not the scrolling view around it, because it is the content that
    // grows as rows load.
    observer.observe(contentRef.current!)
    return () => observer.disconnect()
  }, [])
  return (
    <div ref={ref} className="bp-dashboard">
      <div ref={contentRef} className="bp-dashboard-rows">
        <HappeningNowHeader />
        {rows.map((row) => (
          <div key={row.id} data-section={row.id}>
            <DashboardRowView
              row={row}
              hasTile={hasTile(row)}
              selectedIndex={row.id === section ? sectionIndex : 0}
              isFocused={isFocused && row.id === section}
            />
          </div>
        ))}
      </div>
    </div>
  )
}

interface DashboardRowViewProps {
  row: DashboardRow
  hasTile: boolean
  selectedIndex: number
  isFocused: boolean
}

const DashboardRowView = memo(function DashboardRowView({
  row,
  hasTile,
  selectedIndex,
  isFocused,
}: DashboardRowViewProps) {
  const { title, meta, trailing, cardWidth, cardHeight, itemCount, isLoading, error } = row
  const heading = { title, meta: isLoading ? undefined : meta, trailing }
  // Stands before the check for a row's own body, so an empty row of that kind shows the notice
  // too. An error is shown just here: a row that has items keeps showing them.
  if (!isLoading && itemCount === 0)
    return (
      <section aria-label={title}>
        <BigPictureSectionTitle {...heading} />
        <div className="bp-row-notice" data-focused={isFocused || undefined}>
          {error === undefined ? row.emptyContent : <p role="alert">{error}</p>}
        </div>
      </section>
    )
  // This also runs while the row is loading, so renderBody has to cope with that. Such a row gets
  // no tile at its end.
  if (row.renderBody)
    return (
      <section aria-label={title}>
        <BigPictureSectionTitle {...heading} />
        {row.renderBody(selectedIndex, isFocused)}
      </section>
    )
  const cards = isLoading
    ? loadingCards({ count: row.loadingCount, width: cardWidth, height: cardHeight })
    : Array.from({ length: itemCount }, (_, index) => row.renderCard(index, isFocused && index === selectedIndex))
  // The tile's index is one past the last card: with 10 items the cards are 0 to 9 and the tile is
  // 10.
  if (hasTile)
    cards.push(
      <BigPictureViewAllCard
        key="view all"
        width={cardWidth}
        height={cardHeight}
        isSelected={selectedIndex === itemCount}
        isFocused={isFocused}
        countLabel={String(itemCount)}
        contextLabel={row.contextLabel}
      />,
    )
  return (
    <RowTrack {...heading} cardWidth={cardWidth} selectedIndex={selectedIndex}>
      {cards}
    </RowTrack>
  )
})
