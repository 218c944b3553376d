// Shows the web pages that are laid over the UI: each is a canvas with the newest picture of its page.
import type { ViewInput, ViewMessage } from '../../common/bridge/viewMessages'
import { shortcutKey } from '../input/shortcutKey'
import { bytesCodec } from './bytesCodec'
import type { PageTransport } from './PageTransport'

const BUTTONS = ['left', 'middle', 'right'] as const

export function viewLayerInstall(transport: PageTransport) {
  // Holds a canvas for each view from its first bounds until a `viewBounds` message without a
  // place.
  const canvases = new Map<number, HTMLCanvasElement>()

  transport.onView = (message) => {
    const canvas = canvases.get(message.id)
    if (message.kind === 'viewPicture') pictureDraw(canvas, message.picture)
    else if (message.kind === 'viewCursor') canvas?.style.setProperty('cursor', message.cursor)
    else boundsSet(message)
  }

  function boundsSet({ id, place }: Extract<ViewMessage, { kind: 'viewBounds' }>) {
    if (!place) {
      canvases.get(id)?.remove()
      canvases.delete(id)
      return
    }
    // The first place creates the canvas, later ones only move it, so its picture and focus stay.
    const canvas = canvases.get(id) ?? canvasCreate((input) => transport.messageSend({ kind: 'viewInput', id, input }))
    canvases.set(id, canvas)
    const [left, top, width, height] = [place.x, place.y, place.width, place.height].map((length) => `${length}px`)
    Object.assign(canvas.style, { left, top, width, height })
  }
}

async function pictureDraw(canvas: HTMLCanvasElement | undefined, picture: string) {
  // A picture for a view that has no canvas is dropped.
  if (!canvas) return
  const image = await createImageBitmap(new Blob([bytesCodec.decode(picture) as BlobPart]))
  // Setting the size clears a canvas even when the value is unchanged, so it is set only for a
  // picture of another size.
  if (canvas.width !== image.width) canvas.width = image.width
  if (canvas.height !== image.height) canvas.height = image.height
  canvas.getContext('2d')?.drawImage(image, 0, 0)
  image.close()
}

function canvasCreate(inputSend: (input: ViewInput) => void): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  // Without a tab index `focus()` would do nothing and the canvas would get no key events.
  canvas.tabIndex = 0
  // Above the page, below its menus, dialogs and toasts.
  Object.assign(canvas.style, { position: 'fixed', zIndex: '10', outline: 'none', background: '#fff' })

  // The position is sent as a fraction of the canvas, so it does not depend on its size: with the
  // left edge at 100 and a width of 200, a pointer at 150 gives 0.25.
  const mouseSend = (event: MouseEvent, type: Extract<ViewInput, { kind: 'mouse' }>['type'], more = {}) => {
    const { left, top, width, height } = canvas.getBoundingClientRect()
    const isButton = type === 'mousePressed' || type === 'mouseReleased'
    inputSend({
      kind: 'mouse',
      type,
      across: (event.clientX - left) / width,
      down: (event.clientY - top) / height,
      button: isButton ? (BUTTONS[event.button] ?? 'none') : 'none',
      buttons: event.buttons,
      clickCount: isButton ? event.detail : 0,
      modifiers: modifiersOf(event),
      ...more,
    })
  }
  canvas.addEventListener('mousemove', (event) => mouseSend(event, 'mouseMoved'))
  canvas.addEventListener('mouseup', (event) => mouseSend(event, 'mouseReleased'))
  canvas.addEventListener('mousedown', (event) => {
    // This also cancels the focus that a press would give, so the next line sets it.
    event.preventDefault()
    canvas.focus()
    mouseSend(event, 'mousePressed')
  })
  canvas.addEventListener('wheel', (event) => {
    event.preventDefault()
    mouseSend(event, 'mouseWheel', { deltaX: event.deltaX, deltaY: event.deltaY })
  })

  const keySend = (event: KeyboardEvent, type: 'keyDown' | 'keyUp') => {
    // Keys typed into the web page must not also act in handlers further up the page.
    event.stopPropagation()
    // Ctrl+V is left to the `paste` event below, because the browser that runs the web page has its own clipboard.
    if ((event.ctrlKey || event.metaKey) && shortcutKey(event) === 'v') return
    // Comes after the exit for Ctrl+V, since a cancelled key press would bring no `paste` event.
    event.preventDefault()
    const { key, code, keyCode } = event
    // AltGr can be reported together with Ctrl, yet it writes a character: AltGr+Q gives "@" on a
    // German keyboard, while Ctrl+Q gives no text.
    const isText = key.length === 1 && (!(event.ctrlKey || event.metaKey) || event.getModifierState('AltGraph'))
    const text = type === 'keyUp' ? undefined : isText ? key : key === 'Enter' ? '\r' : undefined
    inputSend({ kind: 'key', type, key, code, keyCode, modifiers: modifiersOf(event), text })
  }
  canvas.addEventListener('keydown', (event) => keySend(event, 'keyDown'))
  canvas.addEventListener('keyup', (event) => keySend(event, 'keyUp'))
  document.addEventListener('paste', (event) => {
    const text = event.clipboardData?.getData('text/plain')
    // The listener is on the document, so the canvas takes a paste only while it has the focus.
    if (text && document.activeElement === canvas) inputSend({ kind: 'text', text })
  })
  document.documentElement.append(canvas)
  return canvas
}

/**
 * One bit for each key: Ctrl with Shift gives 2 + 8 = 10.
 */
const modifiersOf = ({ altKey, ctrlKey, metaKey, shiftKey }: MouseEvent | KeyboardEvent) =>
  (altKey ? 1 : 0) + (ctrlKey ? 2 : 0) + (metaKey ? 4 : 0) + (shiftKey ? 8 : 0)
