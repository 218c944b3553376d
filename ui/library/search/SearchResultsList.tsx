/*
 * Shows the sorted results as a table, cut into pages on the client. The page is requested by the
 * parent but limited here to those that exist, and the rows, the page buttons and the summary line
 * all use the limited number. Page buttons, the title heading and the rows report back through
 * callbacks, after which new props bring the changed table. Between two page numbers that do not
 * follow each other an ellipsis marks the gap; the first is compared with 0, so a leading 1 gets
 * none.
 */
import { ArrowDown, Play, Star } from 'lucide-react'
import { Fragment } from 'react'
import {
  firstPublisherName,
  SEARCH_PAGE_SIZE,
  type SearchGame,
  type SearchResultRow,
  searchAlternateCoverUrl,
  searchCoverUrl,
  systemAspectInfo,
  systemCodeLabel,
} from '../../game/SearchResultHelpers'
import { IconButton } from '../../kit/buttons/IconButton'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import type { SearchSort } from './LibrarySearchPage'
import { searchPageNumbers } from './searchPages'

interface SearchResultsListProps {
  /** All of them, in their order. */
  rows: SearchResultRow[]
  /**
   * Counts from 1 and may lie beyond the last page.
   */
  page: number
  sort: SearchSort
  onPage: (page: number) => void
  onSort: (sort: SearchSort) => void
  onGameOpen: (game: SearchGame) => void
}

/** The results as a table, a page at a time. */
export function SearchResultsList({ rows, page, sort, onPage, onSort, onGameOpen }: SearchResultsListProps) {
  // At least 1, so that an empty list still has a valid page. With 25 to a page, 39 rows make 2
  // pages.
  const pages = Math.max(1, Math.ceil(rows.length / SEARCH_PAGE_SIZE))
  // Guards against a page number that is too high for the present rows, which would show an empty
  // table.
  const current = Math.min(page, pages)
  // Index of the page's first row, counted from 0. Page 2 starts at 25, and the summary adds 1 to
  // say 26.
  const first = (current - 1) * SEARCH_PAGE_SIZE
  // The last page may be shorter: slice(25, 50) of 39 rows gives 14, so the summary ends at 25 +
  // 14 = 39.
  const shown = rows.slice(first, first + SEARCH_PAGE_SIZE)
  // Decides what the title heading does. The first press sorts ascending, the next descending,
  // then ascending again; the heading never leads back to the best match.
  const isByTitle = sort.key === 'title'
  return (
    <div className="kit-table-frame mt-5">
      <div className="kit-table-scroll [scrollbar-gutter:auto]">
        <table>
          <thead>
            <tr>
              <th className="w-20">
                <span className="sr-only">Cover</span>
              </th>
              <th data-sorted={isByTitle}>
                <button
                  type="button"
                  onClick={() => onSort({ key: 'title', isDescending: isByTitle && !sort.isDescending })}
                >
                  Title {isByTitle && sort.isDescending && <ArrowDown size={12} aria-label="descending" />}
                </button>
              </th>
              <th className="w-36">System</th>
              <th className="w-24">Year</th>
              <th className="w-28">Rating</th>
              <th className="w-20">
                <span className="sr-only">Open</span>
              </th>
            </tr>
          </thead>
          <tbody>
            {shown.map((row) => (
              <SearchListRow key={row.game.id} row={row} onOpen={onGameOpen} />
            ))}
          </tbody>
        </table>
      </div>
      <nav aria-label="Pages" className="kit-table-pagination">
        <div className="flex items-center gap-1">
          {searchPageNumbers(current, pages).map((number, at, numbers) => (
            <Fragment key={number}>
              {number - (numbers[at - 1] ?? 0) > 1 && <span className="px-1">…</span>}
              <button
                type="button"
                aria-current={number === current ? 'page' : undefined}
                onClick={() => onPage(number)}
              >
                {number}
              </button>
            </Fragment>
          ))}
        </div>
        <p className="text-steel text-xs tabular-nums">
          Showing {first + 1}–{first + shown.length} of {rows.length} · Per page · {SEARCH_PAGE_SIZE}
        </p>
      </nav>
    </div>
  )
}

/**
 * One result, which opens by a click anywhere on its row. A missing year or a year of 0 becomes a
 * dash, and so does a rating that is missing or not above 0; other ratings get one decimal, so 4
 * reads 4.0.
 */
function SearchListRow({
  row: { game, userGame },
  onOpen,
}: {
  row: SearchResultRow
  onOpen: (game: SearchGame) => void
}) {
  // May be empty, so the dot between publisher and played mark is drawn only when both are there.
  const publisher = firstPublisherName(game)
  const isPlayed = (userGame?.timesPlayedCount ?? 0) > 0
  // Shared by the row and the icon button, so both open the game in the same way.
  const open = () => onOpen(game)
  return (
    <tr data-clickable className="kit-table-row" onClick={open}>
      <td>
        <span className="search-thumb" style={{ aspectRatio: systemAspectInfo(game.systemCode).ar }}>
          <CoverPicture
            source={[searchCoverUrl(game), searchAlternateCoverUrl(game)].filter((url) => url !== null)}
            placeholder={null}
          />
        </span>
      </td>
      <td>
        {/* Keyboard and gamepad cannot focus the row, so they press this button. Its click reaches the row's own handler. */}
        <button type="button" className="block max-w-full truncate font-semibold text-bright text-sm">
          {game.title}
        </button>
        <span className="flex items-center gap-1.5 text-steel text-xs">
          {publisher && <span className="truncate">{publisher}</span>}
          {publisher && isPlayed && '·'}
          {isPlayed && <span className="font-semibold text-accent">Played</span>}
        </span>
      </td>
      <td>
        <span className="rounded-full bg-elevated px-2.5 py-0.5 font-semibold text-2xs text-bright">
          {systemCodeLabel(game.systemCode)}
        </span>
      </td>
      <td className="tabular-nums">{game.year || '—'}</td>
      <td className="tabular-nums">
        {game.rating && game.rating > 0 ? (
          <span className="flex items-center gap-1.5">
            <Star size={13} fill="currentColor" className="text-accent" aria-hidden /> {game.rating.toFixed(1)}
          </span>
        ) : (
          '—'
        )}
      </td>
      <td>
        <IconButton
          label={`Open ${game.title}`}
          onClick={(event) => {
            // The button lies inside the clickable row. If the click went on to it, the game would
            // be opened twice.
            event.stopPropagation()
            open()
          }}
        >
          <Play fill="currentColor" aria-hidden />
        </IconButton>
      </td>
    </tr>
  )
}
