// A web page laid over the window is drawn elsewhere: its pictures come to the UI's page, and what the player does
// over them goes back.
export interface ViewBounds {
  x: number
  y: number
  width: number
  height: number
}

export type ViewMessage =
  /** Without a place the view is gone. */
  | { kind: 'viewBounds'; id: number; place: ViewBounds | null }
  | { kind: 'viewPicture'; id: number; picture: string }
  | { kind: 'viewCursor'; id: number; cursor: string }

/** Positions are parts of the view's width and height, from 0 to 1: neither side has to know the other's scale. */
export type ViewInput =
  | {
      kind: 'mouse'
      type: 'mousePressed' | 'mouseReleased' | 'mouseMoved' | 'mouseWheel'
      across: number
      down: number
      button: 'none' | 'left' | 'middle' | 'right'
      buttons: number
      clickCount: number
      modifiers: number
      deltaX?: number
      deltaY?: number
    }
  | {
      kind: 'key'
      type: 'keyDown' | 'keyUp'
      key: string
      code: string
      keyCode: number
      modifiers: number
      text?: string
    }
  | { kind: 'text'; text: string }
