// The system's window around a page.
import type { EventEmitter } from 'node:events'
import type { PixelPoint, WindowEdge } from '../../common/bridge/pageMessages'
import type { Rectangle } from '../Desktop'

export interface FrameState {
  isVisible: boolean
  isMinimized: boolean
  isMaximized: boolean
  isFullScreen: boolean
  bounds: Rectangle
}

/** Emits `changed` whenever `state` may have changed. */
export interface WindowFrame extends EventEmitter<{ changed: [] }> {
  readonly state: FrameState
  /** The page itself draws title bar and edges. */
  readonly isFrameless: boolean
  /** The bounds hold the title bar and the edges that the system or the browser draws. */
  readonly areBoundsOuter: boolean
  show(): void
  hide(): void
  focus(): void
  minimize(): void
  restore(): void
  maximizedSet(isMaximized: boolean): void
  fullScreenSet(isFullScreen: boolean): void
  boundsSet(bounds: Rectangle): void
  minimumSizeSet(width: number, height: number): void
  /** Makes the window a modal dialog of another X11 window. */
  parentSet?(wid: number): void
  /** Keeps the window above all others, at a fixed size and without a close button. */
  pin?(): void
  /** The player pulls the title bar (no edge) or an edge; the window follows the pointer until `dragEnd`. */
  dragStart(edge: WindowEdge | null, pressedAt: PixelPoint): void
  dragMove(): void
  dragEnd(): void
  release(): void
}
