/*
 * Draws a map as a CSS grid of boxes, with coloured marks for the doors of a cell. MapGrid gives
 * its children no places of their own: they fill the columns in order, so they must come row by
 * row with none left out.
 */
import './dynamicMap.css'
import type { CSSProperties, ReactNode } from 'react'
import type { DoorSide } from './dynamicMap'
import { MAP_GAP } from './FullMap'

interface MapGridProps {
  label: string
  cols: number
  /** Left out, the cells fill their box. */
  cellWidth?: number
  cellHeight?: number
  className?: string
  children: ReactNode
}

/** The cells of a map, row by row. */
export function MapGrid({ label, cols, cellWidth, cellHeight = cellWidth, className = '', children }: MapGridProps) {
  // The gap has to be the one that FullMap subtracts when it works out the cell width: 8 columns
  // lose 7 gaps of 3 pixels, 21 in all. A width of 0 counts as left out.
  const size = cellWidth
    ? { gridTemplateColumns: `repeat(${cols}, ${cellWidth}px)`, gridAutoRows: cellHeight, gap: MAP_GAP }
    : { gridTemplateColumns: `repeat(${cols}, minmax(0, 1fr))` }
  return (
    <div
      role="img"
      aria-label={label}
      className={`tracker-map-grid ${className}`}
      data-fills={!cellWidth || undefined}
      style={size}
    >
      {children}
    </div>
  )
}

interface MapCellProps {
  title: string
  isPlayer?: boolean
  look?: 'explored' | 'find'
  /** Not seen yet. */
  isHidden?: boolean
  style?: CSSProperties
  /**
   * At most one for a side, since the side is the React key.
   */
  doors?: readonly { side: DoorSide; colour: string }[]
  /** The width of a door's mark. */
  pinSize?: number
  children?: ReactNode
}

export const MapCell = (cell: MapCellProps) => (
  <div
    title={cell.title}
    className="tracker-map-cell"
    data-player={cell.isPlayer || undefined}
    data-look={cell.look}
    data-hidden={cell.isHidden || undefined}
    style={cell.style}
  >
    {cell.children}
    {cell.doors?.map(({ side, colour }) => (
      <i
        key={side}
        data-side={side}
        aria-hidden="true"
        style={{ '--pin': `${cell.pinSize}px`, background: colour } as CSSProperties}
      />
    ))}
  </div>
)
