import './dynamicMap.css'
import { type ReactNode, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { GamepadButton } from '../../../input/inputConfig'
import { useTopLayer } from '../../../input/useTopLayer'
import { ActionHint } from '../../../kit/hints/ActionHint'
import { type ElementSize, useElementSize } from '../../../kit/useElementSize'
import { useGameCover } from '../../../webEmulator/panels/gameCover'
import { usePanelInput } from '../../../webEmulator/panels/usePanelInput'
import { useTrackerActions } from '../useTrackerInput'

export const MAP_GAP = 3
const CELL_FIRST = 28

interface FullMapProps {
  /** A small line above the title. */
  caption?: string
  title: string
  /** How much of it the player has, by name. */
  facts?: Readonly<Record<string, string>>
  legend?: ReactNode
  cols: number
  rows: number
  /** For a high map: facts and legend stand left and right of it where the window is wide. */
  isBeside?: boolean
  /** The width of a cell for one pixel of its height. */
  ratio?: number
  onClose: () => void
  /** Gets the width of a cell with which all of them fit. */
  children: (cellWidth: number) => ReactNode
}

/** A tracker's map over the whole window. The game is paused meanwhile. */
export function FullMap({ cols, rows, ratio = 1, isBeside, onClose, children, ...texts }: FullMapProps) {
  const layer = useRef<HTMLDivElement>(null)
  const host = useRef<HTMLDivElement>(null)
  const titleId = useId()
  const size = useElementSize(host)
  const cellWidth = size && cols > 0 && rows > 0 ? cellWidthOf(size, cols, rows, ratio) : CELL_FIRST
  useGameCover()
  useTopLayer([layer], true, onClose, 'dialog')
  return createPortal(
    <div
      ref={layer}
      role="dialog"
      aria-modal
      aria-labelledby={titleId}
      className="tracker-full-map"
      data-beside={isBeside || undefined}
    >
      <MapInput onClose={onClose} />
      <header>
        <div>
          {texts.caption && <p>{texts.caption}</p>}
          <h2 id={titleId}>{texts.title}</h2>
        </div>
        <dl>
          {Object.entries(texts.facts ?? {}).map(([name, value]) => (
            <div key={name}>
              <dt>{name}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
        <ActionHint buttons={[GamepadButton.Y]} keyboardLabel="F" label="Close" onClick={onClose} />
      </header>
      <div ref={host} className="tracker-full-map-host">
        {children(cellWidth)}
      </div>
      {texts.legend && <footer className="tracker-full-map-legend">{texts.legend}</footer>}
    </div>,
    document.body,
  )
}

/** Stands before the map itself, whose own input scope is then the newer one and is asked first. */
function MapInput({ onClose }: { onClose: () => void }) {
  usePanelInput({ filterOpen: onClose })
  return null
}

/**
 * Whether the whole map is open. The map key opens it while the player is somewhere on a map. `isKeyTaken` keeps the key
 * from everything else also while there is no map yet.
 */
export function useFullMap(canOpen: boolean, isKeyTaken = canOpen) {
  const [isOpen, setIsOpen] = useState(false)
  if (isOpen && !canOpen) setIsOpen(false)
  useTrackerActions(isKeyTaken ? { filterOpen: () => setIsOpen(canOpen) } : null)
  return { isOpen, canOpen, close: () => setIsOpen(false) }
}

/** The width of a cell with which all of the map fits into its place. */
function cellWidthOf({ width, height }: ElementSize, cols: number, rows: number, ratio: number): number {
  const wide = (width - MAP_GAP * (cols - 1)) / cols
  const high = (height - MAP_GAP * (rows - 1)) / rows
  return Math.max(1, Math.min(wide, high * ratio))
}
