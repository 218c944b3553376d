// The module of a running core. Everything except the file system is optional, so check before calling.
export interface CoreFiles {
  init?(stdin: () => number | null): void
  mkdirTree(path: string): void
  readdir(path: string): string[]
  readFile(path: string, options?: { encoding: 'utf8' | 'binary' }): Uint8Array | string
  writeFile(path: string, content: Uint8Array | string, options?: { encoding: 'binary'; canOwn?: boolean }): void
  stat(path: string): { mode: number; size?: number; mtime?: Date | number }
  isDir?(mode: number): boolean
  unlink(path: string): void
}

export interface CoreModule {
  canvas?: HTMLCanvasElement
  FS: CoreFiles
  HEAPU8?: Uint8Array
  asm?: unknown
  arguments?: string[]
  callMain(values: string[]): unknown
  setCanvasSize?(width: number, height: number): void
  monitorRunDependencies?(count?: number): unknown
  exit?(status?: number): void
  pauseMainLoop?(): void
  emscripten_sample_gamepad_data?(): number
  EmscriptenSendCommand?(text: string): void
  EmscriptenReceiveCommandReply?(): string | number | undefined
  _EmscriptenSendCommand?(pointer: number): void
  _EmscriptenReceiveCommandReply?(): number | undefined
  _malloc?(length: number): number
  _free?(pointer: number): void
  stringToNewUTF8?(text: string): number
  _cmd_get_memory_ptr?(kind: number): number
  _cmd_get_memory_size?(kind: number): number
  _cmd_get_frame_count?(): number
  _cmd_set_volume?(decibels: number): void
  _cmd_cheat_toggle_index?(isOn: number, index: number): void
  _cmd_cheat_apply_cheats?(): void
  [command: `_cmd_${string}`]: ((...values: number[]) => unknown) | undefined
}

export function coreModuleOf(emulator: { getEmscriptenModule(): CoreModule }): CoreModule | null {
  try {
    return emulator.getEmscriptenModule()
  } catch {
    return null // The core's module is missing before the game starts and after it ends.
  }
}

export interface CoreKeyHandler {
  eventTypeString: string
  target: EventTarget
  handlerFunc(event: Event): void
  eventListenerFunc?(event: Event): void
  callbackfunc?: unknown
  useCapture?: boolean
}

export interface CoreHandles {
  AL: unknown
  Browser: { setCanvasSize?(width: number, height: number): void } | null
  JSEvents: {
    eventHandlers: CoreKeyHandler[]
    registerOrRemoveHandler(handler: CoreKeyHandler): unknown
    removeAllEventListeners(): void
  } | null
  Module: CoreModule
  exit: ((status?: number) => void) | null
  /** The exit ends the threads, but the page goes on waiting for their messages, and keeps the core's whole memory. */
  threadsEnd?: (() => void) | null
}
