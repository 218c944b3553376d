/*
 * Draws radio stations in a grid of three columns, where some cards span three rows. It measures
 * its own width, derives the row height and the width of large cards from it, and puts each card
 * at the place its cell names. A cell's `index` ties everything together: it finds the playlist,
 * the highlight, the element handed back through `itemRefs` and the number given to `onActivate`.
 * While loading, a fixed set of cells with skeletons stands in for the real ones.
 */
import { type CSSProperties, type RefObject, useRef } from 'react'
import type { Id, Playlist } from '../../../../common/records'
import { BigPictureViewAllCard } from '../../../bigPictureKit/BigPictureViewAllCard'
import { BP_CARD_GAP } from '../../../bigPictureKit/gridMetrics'
import { Skeleton } from '../../../kit/Skeleton'
import { Spinner } from '../../../kit/Spinner'
import { useElementSize } from '../../../kit/useElementSize'
import { isFeaturedRadio, radioStationSystemCode } from '../../radio/radioStations'
import { type RadioBentoCell, radioBentoColumnTemplate, radioBentoMetrics, radioBentoPlace } from './radioBento'
import { BigPictureRadioCard, BigPictureRadioFeaturedTile } from './radioCards'
import './bigPictureRadio.css'

/**
 * Used until the width is known. A `posterSize` of 0 makes the column template fall back to equal
 * columns.
 */
const SIZES_FIRST = { posterSize: 0, rowHeight: 112 }

interface BigPictureRadioGridProps {
  /**
   * Their `index` points into `playlists`; a cell for the "View all" tile has an index with no
   * playlist.
   */
  cells: RadioBentoCell[]
  playlists: Playlist[]
  /**
   * Shown as a large tile even where its cell spans a single row.
   */
  vantorRadio: Playlist | null
  /** Of playlists by players, which have a look of their own. */
  promotedPlaylistIds: ReadonlySet<Id>
  selectedIndex: number
  /**
   * False keeps the selection but takes the highlight off the cards, so that a row can lose the
   * focus and remember its place.
   */
  isFocused: boolean
  isLoading?: boolean
  /** Of the station that is being started. */
  startingId?: Id | null
  /** Of the cell that leads to all stations. */
  viewAllIndex?: number | null
  viewAllCountLabel?: string
  /** Receives the element of each cell. */
  itemRefs?: RefObject<(HTMLElement | null)[]>
  onActivate?: (index: number) => void
}

/** Radio stations on the television. The screen keeps the selection and takes the input. */
export function BigPictureRadioGrid({
  cells,
  playlists,
  vantorRadio,
  promotedPlaylistIds,
  selectedIndex,
  isFocused,
  isLoading = false,
  startingId = null,
  viewAllIndex = null,
  viewAllCountLabel,
  itemRefs,
  onActivate,
}: BigPictureRadioGridProps) {
  // Needed for measuring, since the sizes depend on how wide the grid really is.
  const ref = useRef<HTMLDivElement>(null)
  const width = useElementSize(ref)?.width ?? 0
  const { posterSize, rowHeight } = width > 0 ? radioBentoMetrics(width, BP_CARD_GAP) : SIZES_FIRST

  const shown = isLoading ? LOADING_CELLS : cells
  // Counts the columns that have a large card in the top row. With large cards at indexes 0 and 1
  // these are columns 0 and 1, so 2. The template widens that many columns from the left, which
  // fits because large stations are placed first.
  const featuredColumns = new Set(shown.filter(({ row, rowSpan }) => row === 0 && rowSpan > 1).map(({ col }) => col))
    .size
  // Picks the look in a fixed order: large tile, then "View all", then the ordinary card. An index
  // with neither a playlist nor the "View all" role leaves its cell empty.
  const cardGet = ({ index, rowSpan }: RadioBentoCell) => {
    const playlist = playlists[index]
    const isHighlighted = isFocused && index === selectedIndex
    if (playlist && (rowSpan > 1 || isFeaturedRadio(playlist) || playlist.id === vantorRadio?.id))
      return <BigPictureRadioFeaturedTile playlist={playlist} isHighlighted={isHighlighted} />
    if (index === viewAllIndex)
      return (
        <BigPictureViewAllCard
          stretch
          width={0}
          height={rowHeight}
          isSelected={index === selectedIndex}
          isFocused={isFocused}
          countLabel={viewAllCountLabel}
          contextLabel="stations"
        />
      )
    // A station without a system of its own still needs one for its colours and dial, hence the
    // fallback to NES.
    return (
      playlist && (
        <BigPictureRadioCard
          playlist={playlist}
          systemCode={radioStationSystemCode(playlist) ?? 'NES'}
          variant={promotedPlaylistIds.has(playlist.id) ? 'promoted' : 'station'}
          isHighlighted={isHighlighted}
        />
      )
    )
  }
  return (
    <div
      ref={ref}
      className="bp-bento"
      aria-busy={isLoading || undefined}
      style={{
        gap: BP_CARD_GAP,
        gridTemplateColumns: radioBentoColumnTemplate(posterSize, featuredColumns),
        gridAutoRows: rowHeight,
      }}
    >
      {shown.map((cell) =>
        isLoading ? (
          <Skeleton key={cell.index} style={placeOf(cell)} />
        ) : (
          // biome-ignore lint/a11y/noStaticElementInteractions: the gamepad selects and starts a card.
          // biome-ignore lint/a11y/useKeyWithClickEvents: the gamepad selects and starts a card.
          <div
            key={playlists[cell.index]?.id ?? 'view-all'}
            ref={(element) => {
              // React passes null when the cell goes away, so the list doesn't hold on to removed
              // elements.
              if (itemRefs?.current) itemRefs.current[cell.index] = element
            }}
            className="bp-radio-cell"
            style={placeOf(cell)}
            onClick={() => onActivate?.(cell.index)}
          >
            {cardGet(cell)}
            {startingId !== null && playlists[cell.index]?.id === startingId && (
              <Spinner size={44} className="bp-radio-starting" />
            )}
          </div>
        ),
      )}
    </div>
  )
}

/**
 * One large card with six small ones beside it, two in each of three rows, so the skeletons fill a
 * complete block.
 */
const LOADING_CELLS = radioBentoPlace(7, 0)

/**
 * Cells count from 0 and CSS grid lines from 1. A large card in the top left corner gets column 1
 * and the row "1 / span 3".
 */
const placeOf = ({ col, row, rowSpan }: RadioBentoCell): CSSProperties => ({
  gridColumn: col + 1,
  gridRow: `${row + 1} / span ${rowSpan}`,
})
