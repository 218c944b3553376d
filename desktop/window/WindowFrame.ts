// What surrounds a page on the screen: the window of the system.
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

/** Emits `changed` whenever its state may be another one. */
export interface WindowFrame extends EventEmitter<{ changed: [] }> {
  readonly state: FrameState
  /** The page itself draws title bar and edges. */
  readonly isFrameless: boolean
  show(): void
  hide(): void
  focus(): void
  minimize(): void
  restore(): void
  maximizedSet(isMaximized: boolean): void
  fullScreenSet(isFullScreen: boolean): void
  boundsSet(bounds: Rectangle): void
  minimumSizeSet(width: number, height: number): void
  /** Stays above the other window of the X server, which takes no input until this one is gone. */
  parentSet?(wid: number): void
  /** Stays above all others at its size, and only the program closes it. */
  pin?(): void
  /** The player pulls the title bar (no edge) or an edge; the window follows the pointer until `dragEnd`. */
  dragStart(edge: WindowEdge | null, pressedAt: PixelPoint): void
  dragMove(): void
  dragEnd(): void
  release(): void
}
