// A connection to the X server: its requests as promises, as far as a window needs them.
import { EventEmitter } from 'node:events'
import { createClient, type XClient, type XDisplay, type XEvent } from 'x11'

const ATOMS = [
  'ATOM',
  'CARDINAL',
  'RESOURCE_MANAGER',
  'UTF8_STRING',
  'WM_CHANGE_STATE',
  'WM_CLASS',
  'WM_NORMAL_HINTS',
  'WM_SIZE_HINTS',
  'WM_STATE',
  'WM_TRANSIENT_FOR',
  'WINDOW',
  '_MOTIF_WM_HINTS',
  '_NET_ACTIVE_WINDOW',
  '_NET_WM_ICON',
  '_NET_WM_PID',
  '_NET_WM_STATE',
  '_NET_WM_STATE_ABOVE',
  '_NET_WM_STATE_FULLSCREEN',
  '_NET_WM_STATE_HIDDEN',
  '_NET_WM_STATE_MAXIMIZED_HORZ',
  '_NET_WM_STATE_MAXIMIZED_VERT',
  '_NET_WM_STATE_MODAL',
  '_NET_WORKAREA',
] as const

export type AtomName = (typeof ATOMS)[number]

export const EVENT_MASK = {
  structure: 0x20000,
  substructure: 0x80000,
  substructureRedirect: 0x100000,
  property: 0x400000,
}

const PROPERTY_WORDS = 0x4000

type Request<Value> = (callback: (error: Error | null, value: Value) => void) => void

/** Emits every event as `event`, and `end` when the server is gone. */
export class X11Display extends EventEmitter<{ event: [XEvent]; end: [] }> {
  readonly client: XClient
  readonly root: number
  /** A window that is never shown. Windows inside it are invisible, but their pages paint as if they were visible. */
  readonly hiddenParent: number
  /** Pixels of the screen for one pixel of a page. */
  scaleFactor = 1

  private constructor(
    readonly display: XDisplay,
    readonly atoms: Record<AtomName, number>,
  ) {
    super()
    this.setMaxListeners(0)
    this.client = display.client
    this.root = display.screen[0].root
    this.hiddenParent = this.client.AllocID()
    this.client.CreateWindow(this.hiddenParent, this.root, -10, -10, 1, 1, 0, 0, 0, 0, { overrideRedirect: 1 })
    this.client.ChangeWindowAttributes(this.root, { eventMask: EVENT_MASK.substructure })
    this.client.on('event', (event) => this.emit('event', event))
    // Requests for a window that has just closed fail with an error event, which can be ignored.
    this.client.on('error', () => {})
    this.client.on('end', () => this.emit('end'))
  }

  static async open(name = process.env.DISPLAY): Promise<X11Display> {
    const display = await request<XDisplay>((callback) => createClient({ display: name }, callback))
    const numbers = await Promise.all(
      ATOMS.map((name) => request<number>((callback) => display.client.InternAtom(false, name, callback))),
    )
    const atoms = Object.fromEntries(ATOMS.map((name, index) => [name, numbers[index]]))
    const opened = new X11Display(display, atoms as Record<AtomName, number>)
    // Desktops store the display scale that the player chose here: 96 dpi is 100 %.
    const resources = await opened.propertyGet(opened.root, 'RESOURCE_MANAGER')
    const dotsPerInch = Number(/^Xft\.dpi:\s*(\d+)/m.exec(resources.toString('latin1'))?.[1] ?? 96)
    opened.scaleFactor = Math.max(1, Math.round((dotsPerInch / 96) * 4) / 4)
    return opened
  }

  /** The numbers of a property; none when the window does not have it. */
  async numbersGet(wid: number, name: AtomName): Promise<number[]> {
    const data = await this.propertyGet(wid, name)
    return Array.from({ length: data.length >> 2 }, (_, index) => data.readInt32LE(index * 4))
  }

  private async propertyGet(wid: number, name: AtomName): Promise<Buffer> {
    const { data } = await request<{ data: Buffer }>((callback) =>
      this.client.GetProperty(0, wid, this.atoms[name], 0, 0, PROPERTY_WORDS, callback),
    )
    return data
  }

  numbersSet(wid: number, name: AtomName, type: AtomName, numbers: number[]) {
    const data = Buffer.alloc(numbers.length * 4)
    numbers.forEach((number, index) => {
      data.writeUInt32LE(number >>> 0, index * 4)
    })
    this.client.ChangeProperty(0, wid, this.atoms[name], this.atoms[type], 32, data)
  }

  /** Asks the window manager for something that concerns the window. */
  messageSend(wid: number, name: AtomName, data: number[]) {
    const mask = EVENT_MASK.substructure | EVENT_MASK.substructureRedirect
    const event = Buffer.alloc(32)
    event[0] = 33 // client message
    event[1] = 32
    event.writeUInt32LE(wid, 4)
    event.writeUInt32LE(this.atoms[name], 8)
    data.forEach((number, index) => {
      event.writeUInt32LE(number >>> 0, 12 + index * 4)
    })
    this.client.SendEvent(this.root, 0, mask, event)
  }

  async geometryGet(wid: number) {
    const [{ width, height }, { destX, destY }] = await Promise.all([
      request<{ width: number; height: number }>((callback) => this.client.GetGeometry(wid, callback)),
      request<{ destX: number; destY: number }>((callback) =>
        this.client.TranslateCoordinates(wid, this.root, 0, 0, callback),
      ),
    ])
    return { x: destX, y: destY, width, height }
  }

  async pointerGet() {
    const { rootX, rootY } = await request<{ rootX: number; rootY: number }>((callback) =>
      this.client.QueryPointer(this.root, callback),
    )
    return { x: rootX, y: rootY }
  }

  close() {
    this.client.terminate()
  }
}

export function request<Value>(send: Request<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    send((error, value) => (error ? reject(error) : resolve(value)))
  })
}
