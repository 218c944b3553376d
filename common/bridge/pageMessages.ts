// What the desktop's window and the bridge in its page say to each other. The page hands texts to the binding; the
// window calls the receiver. Both names exist only in pages of the program's own origin.
import type { PlainData } from './plainData'
import type { ViewInput, ViewMessage } from './viewMessages'

export const PAGE_ORIGIN = 'https://vantor.localhost'
export const PAGE_BINDING = 'desktopSend'
export const PAGE_RECEIVER = 'desktopReceive'

/** Longer answers are fetched by the page in pieces, which is three times as fast as handing them to it. */
export const LONG_ANSWER_PATH = '/.answers/'

export type PageMessage =
  /** A call of the core; with an id it wants an answer. */
  | { kind: 'call'; id?: number; channel: string; data: PlainData }
  /** The player drags the title bar or an edge of the window. */
  | { kind: 'dragStart'; edge: WindowEdge | null; pressedAt: PixelPoint }
  | { kind: 'dragMove' }
  | { kind: 'dragEnd' }
  | { kind: 'titleBarDoubleClicked' }
  | { kind: 'viewInput'; id: number; input: ViewInput }

/** In pixels of the screen, from the upper left corner of the window. */
export interface PixelPoint {
  x: number
  y: number
}

export type WindowEdge = 'n' | 's' | 'e' | 'w' | 'ne' | 'nw' | 'se' | 'sw'

export type WindowMessage =
  | { kind: 'answer'; id: number; data?: PlainData; error?: string }
  | { kind: 'longAnswer'; id: number; paths: string[] }
  | { kind: 'event'; event: string; data: PlainData }
  | { kind: 'frame'; isEdgeless: boolean }
  | ViewMessage

/** What the window tells the bridge before the page's first script. */
export interface BridgeSetting {
  hasDeveloperTools: boolean
  hasSystemFrame: boolean
}
