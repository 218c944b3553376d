/*
 * Shows the page buttons and the range of records on the open page, both worked out from the
 * shared query and total. A click sends the query back with another `page`, so filters and order
 * stay as they are. Apart from that, an observer marks the bar while it is in the strip of the
 * window where toasts appear.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { formatNumber } from '../format/formatters'
import { pagesShown } from './pagesShown'
import { useTableData } from './TableDataContext'

/** The part of the window in which toasts appear. */
const TOASTS_AREA = '-92% 0px 0px 0px'

export function TablePagination() {
  const ref = useRef<HTMLElement>(null)
  const [isAtToasts, setIsAtToasts] = useState(false)
  // The negative top margin takes 92% off the observed area, which leaves the bottom 8% of the
  // window.
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => setIsAtToasts(entry!.isIntersecting), {
      rootMargin: TOASTS_AREA,
    })
    observer.observe(ref.current!)
    return () => observer.disconnect()
  }, [])
  const { query, queryUpdate, total } = useTableData()
  const { page = 1, limit } = query
  // With no records this is 0, which disables "Next" on page 1 as well.
  const pageCount = Math.ceil(total / limit)
  const pageOpen = (next: number) => queryUpdate({ ...query, page: next })

  // Page 3 of 24 records at 10 each gives 21 and 24. With a total of 0 both bounds become 0.
  const firstShown = Math.min(limit * (page - 1) + 1, total)
  const lastShown = Math.min(limit * page, total)
  return (
    <nav ref={ref} aria-label="Pages" className="kit-table-pagination" data-at-toasts={isAtToasts || undefined}>
      <div className="flex items-center gap-1">
        <button type="button" tabIndex={-1} disabled={page <= 1} onClick={() => pageOpen(page - 1)}>
          <ChevronLeft size={14} aria-hidden /> Previous
        </button>
        {pagesShown(page, pageCount).map((number) => (
          <button
            key={number}
            type="button"
            tabIndex={-1}
            aria-current={number === page ? 'page' : undefined}
            onClick={() => pageOpen(number)}
          >
            {number}
          </button>
        ))}
        <button type="button" tabIndex={-1} disabled={page >= pageCount} onClick={() => pageOpen(page + 1)}>
          Next <ChevronRight size={14} aria-hidden />
        </button>
      </div>
      <p className="text-steel text-xs tabular-nums">
        {formatNumber(firstShown)}-{formatNumber(lastShown)} of {formatNumber(total)}
      </p>
    </nav>
  )
}
