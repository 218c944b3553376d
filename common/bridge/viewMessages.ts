// A web page laid over the window runs in a hidden browser, which sends its pictures to the UI's page and gets the
// mouse and key events over them.
export interface ViewBounds {
  x: number
  y: number
  width: number
  height: number
}

export type ViewMessage =
  /** `place` is null once the view is closed. */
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
