// The part of the package's interface that the program uses; it ships no types of its own.
declare module 'x11' {
  type Callback<Value> = (error: Error | null, value: Value) => void

  export interface XEvent {
    name: string
    wid: number
    atom: number
    parent: number
    x: number
    y: number
    width: number
    height: number
    overrideRedirect: boolean
  }

  export interface XProperty {
    type: number
    data: Buffer
  }

  export interface XRandr {
    QueryVersion(major: number, minor: number, callback: (error: Error | null) => void): void
    GetScreenResourcesCurrent(wid: number, callback: Callback<{ crtcs: number[]; config_timestamp: number }>): void
    GetCrtcInfo(
      crtc: number,
      timestamp: number,
      callback: Callback<{ x: number; y: number; width: number; height: number; output: number[] }>,
    ): void
    GetOutputPrimary(wid: number, callback: Callback<number>): void
  }

  export interface XTest {
    KeyPress: number
    KeyRelease: number
    ButtonPress: number
    ButtonRelease: number
    MotionNotify: number
    FakeInput(type: number, code: number, time: number, wid: number, x: number, y: number): void
  }

  export interface XClient {
    require(extension: 'xtest', callback: Callback<XTest>): void
    require(extension: 'randr', callback: Callback<XRandr>): void
    AllocID(): number
    InternAtom(onlyIfExists: boolean, name: string, callback: Callback<number>): void
    GetProperty(
      remove: number,
      wid: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      callback: Callback<XProperty>,
    ): void
    ChangeProperty(mode: number, wid: number, name: number, type: number, format: number, data: Buffer | number[]): void
    DeleteProperty(wid: number, name: number): void
    ChangeWindowAttributes(wid: number, values: Record<string, number>): void
    CreateWindow(
      wid: number,
      parent: number,
      x: number,
      y: number,
      width: number,
      height: number,
      border: number,
      depth: number,
      kind: number,
      visual: number,
      values: Record<string, number>,
    ): void
    ReparentWindow(wid: number, parent: number, x: number, y: number): void
    MapWindow(wid: number): void
    UnmapWindow(wid: number): void
    ConfigureWindow(wid: number, values: Record<string, number>): void
    SendEvent(wid: number, propagate: number, mask: number, event: Buffer | Record<string, unknown>): void
    GetGeometry(wid: number, callback: Callback<{ width: number; height: number }>): void
    TranslateCoordinates(
      from: number,
      to: number,
      x: number,
      y: number,
      callback: Callback<{ destX: number; destY: number }>,
    ): void
    QueryPointer(wid: number, callback: Callback<{ rootX: number; rootY: number }>): void
    on(name: 'event', listener: (event: XEvent) => void): void
    on(name: 'error' | 'end', listener: (error?: Error) => void): void
    terminate(): void
  }

  export interface XDisplay {
    client: XClient
    screen: { root: number; pixel_width: number; pixel_height: number }[]
  }

  export function createClient(options: object, callback: Callback<XDisplay>): void
}
