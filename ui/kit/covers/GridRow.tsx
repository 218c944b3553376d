import { memo, type ReactNode, useLayoutEffect, useRef } from 'react'
import { focusHolder } from '../../input/focusSteering'

interface GridRowProps {
  /** The indices of its cells: from `first` to before `end`. */
  first: number
  end: number
  top: number
  cellWidth: number
  cellHeight: number
  gap: number
  /** Of the cell in this row that has the focus. */
  focusIndex: number | null
  renderCell: (index: number) => ReactNode
}

/** What takes the focus in a cell; the cell itself while there is nothing in it to press. */
export function cellElement(cells: HTMLElement, index: number): HTMLElement | null {
  const cell = cells.querySelector<HTMLElement>(`[data-cell="${index}"]`)
  return cell?.querySelector<HTMLElement>('button, a[href], [tabindex="0"]') ?? cell
}

export const GridRow = memo(function GridRow({
  first,
  end,
  top,
  cellWidth,
  cellHeight,
  gap,
  focusIndex,
  renderCell,
}: GridRowProps) {
  const ref = useRef<HTMLDivElement>(null)

  // When the focused control is removed, its cell takes the focus until the cell has a control again.
  useLayoutEffect(() => {
    const holder = focusHolder()
    if (focusIndex === null || (holder && !holder.hasAttribute('data-cell'))) return
    cellElement(ref.current!, focusIndex)?.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
  })

  const indices = Array.from({ length: end - first }, (_, at) => first + at)
  return (
    <div ref={ref} className="cover-grid-row" style={{ top, gap }}>
      {indices.map((index) => (
        <div
          key={index}
          data-cell={index}
          tabIndex={-1}
          className="cover-grid-cell"
          style={{ width: cellWidth, height: cellHeight }}
        >
          {renderCell(index)}
        </div>
      ))}
    </div>
  )
})
