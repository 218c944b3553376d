/*
 * Lays out search results as one section per system on a shared grid of columns. The measured
 * width sets the number of columns; a section then spans as many as its tiles need, and its inner
 * grid repeats that number with the same gap, so tiles line up across sections. Which sections are
 * expanded is decided by the parent and changed through onExpanded.
 */
import { Play } from 'lucide-react'
import { useRef } from 'react'
import type { SystemCodeType } from '../../../common/enumerations'
import {
  SEARCH_GROUP_PREVIEW_COUNT,
  type SearchGame,
  type SearchResultGroup,
  type SearchResultRow,
  searchAlternateCoverUrl,
  searchCoverUrl,
  systemAspectInfo,
  systemCodeLabel,
  yearAndRegion,
} from '../../game/SearchResultHelpers'
import { TextButton } from '../../kit/ComponentKit'
import { CountBadge } from '../../kit/CountBadge'
import { CoverCard } from '../../kit/covers/CoverCard'
import { useRowColumns } from '../../kit/covers/useRowColumns'

interface SearchResultsGridProps {
  groups: SearchResultGroup[]
  expandedSystemCodes: ReadonlySet<SystemCodeType>
  onExpanded: (systemCode: SystemCodeType, isExpanded: boolean) => void
  onGameOpen: (game: SearchGame) => void
}

const TILE_WIDTH = 170
/**
 * In pixels, like the tile width. The column count, the outer grid and the inner grids must all
 * use this one gap, or the tiles of neighbouring sections would differ in width.
 */
const GAP = 16

/**
 * The results by system, each with its first few games until the player wants to see more. Systems with few games stand
 * beside each other.
 */
export function SearchResultsGrid({ groups, ...group }: SearchResultsGridProps) {
  const ref = useRef<HTMLDivElement>(null)
  // Counts how many tiles fit beside each other in the measured element.
  const columns = useRowColumns(ref, TILE_WIDTH, GAP)
  return (
    <div ref={ref} className="mt-7 grid gap-y-8" style={{ ...columnsStyle(columns), columnGap: GAP }}>
      {groups.map(({ systemCode, ...facts }) => (
        <SearchGroup key={systemCode} systemCode={systemCode} {...facts} columnsMax={columns} {...group} />
      ))}
    </div>
  )
}

/**
 * The minimum of 0 lets a column become narrower than its content; with plain 1fr a long title
 * could push its column wider than the others.
 */
const columnsStyle = (columns: number) => ({ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` })

/**
 * A group's data plus the grid's callbacks, which the grid passes through untouched.
 */
type SearchGroupProps = SearchResultGroup & Omit<SearchResultsGridProps, 'groups'> & { columnsMax: number }

function SearchGroup({
  systemCode,
  systemTitle,
  results,
  columnsMax,
  expandedSystemCodes,
  onExpanded,
  onGameOpen,
}: SearchGroupProps) {
  const isExpanded = expandedSystemCodes.has(systemCode)
  // Results keep the order in which they arrive, so the preview holds the first ones of the
  // current sort.
  const shown = isExpanded ? results : results.slice(0, SEARCH_GROUP_PREVIEW_COUNT)
  // Zero when the group is expanded or fits into the preview, and then the button for more is left
  // out.
  const hiddenCount = results.length - shown.length
  // The button for more takes a tile's place, hence the extra 1. With 33 results and a preview of
  // 6 there are 27 hidden and 7 places, so the section spans 7 columns, or 5 if only 5 fit.
  // Spanning more than the outer grid has would make the browser add columns to it.
  const columns = Math.min(columnsMax, shown.length + (hiddenCount ? 1 : 0))
  return (
    <section aria-label={systemTitle} className="min-w-0" style={{ gridColumn: `span ${columns}` }}>
      <header className="mb-3 flex items-center gap-2.5">
        <h2 className="truncate font-semibold text-base text-bright">{systemTitle}</h2>
        <CountBadge count={results.length} />
        {isExpanded && (
          <TextButton className="ml-2 text-compact" onClick={() => onExpanded(systemCode, false)}>
            Collapse
          </TextButton>
        )}
      </header>
      <div className="grid gap-y-5" style={{ ...columnsStyle(columns), columnGap: GAP }}>
        {shown.map((row) => (
          <SearchGridTile key={row.game.id} row={row} onOpen={onGameOpen} />
        ))}
        {hiddenCount > 0 && (
          <button
            type="button"
            className="search-more"
            style={{ aspectRatio: systemAspectInfo(systemCode).ar }}
            onClick={() => onExpanded(systemCode, true)}
          >
            <span className="font-semibold text-bright text-title">+{hiddenCount}</span> <span>More {systemTitle}</span>
          </button>
        )}
      </div>
    </section>
  )
}

/**
 * Offers the cover and the alternate cover in that order, leaving out those that are null.
 */
function SearchGridTile({
  row: { game, userGame },
  onOpen,
}: {
  row: SearchResultRow
  onOpen: (game: SearchGame) => void
}) {
  // A game without a user record counts as not played.
  const isPlayed = (userGame?.timesPlayedCount ?? 0) > 0
  return (
    <CoverCard
      picture={[searchCoverUrl(game), searchAlternateCoverUrl(game)].filter((url) => url !== null)}
      title={game.title}
      subtitle={yearAndRegion(game)}
      aspectRatio={systemAspectInfo(game.systemCode).ar}
      overlay={
        <span className="search-marks">
          <span className="search-tag">{systemCodeLabel(game.systemCode)}</span>
          {isPlayed && (
            <span className="search-tag" data-played>
              Played
            </span>
          )}
          <span className="kit-disc search-play">
            <Play size={22} fill="currentColor" aria-hidden />
          </span>
        </span>
      }
      onOpen={() => onOpen(game)}
    />
  )
}
