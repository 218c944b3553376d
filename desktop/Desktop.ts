// What the core sees of the desktop: plain objects and events. Nothing outside this folder knows that a browser
// process draws the window, or how the protocol on its pipe looks.
import type { EventEmitter } from 'node:events'

export interface Rectangle {
  x: number
  y: number
  width: number
  height: number
}

export interface Display {
  bounds: Rectangle
  workArea: Rectangle
  scaleFactor: number
}

export interface ProcessMetric {
  type: string
  processId: number
  workingSetKb: number
  cpuPercent: number
}

/** What one of our pages may ask of the core. */
export interface PageHandlers {
  /** A request of the page; the answer or the error travels back. */
  onInvoke(channel: string, values: unknown[]): Promise<unknown>
  /** A one-way message of the page. */
  onSend(channel: string, value?: unknown): void
}

export interface WindowOptions {
  bounds: Rectangle
  minimumSize: { width: number; height: number }
  backgroundColour: string
  hasDeveloperTools: boolean
  /** Runs in every page of the window before its own scripts: the flags and the bridge of `ui/bridge/`. */
  pageScript: string
  handlers: PageHandlers
}

export interface WindowEvents {
  /** The first page has painted, so the window can be shown. */
  readyToShow: []
  /** Somebody asked to close the window. It stays open until `destroy`. */
  closeRequested: []
  /** The window was destroyed. */
  closed: []
  resized: []
  maximized: []
  unmaximized: []
  fullScreenEntered: []
  fullScreenLeft: []
  shown: []
  hidden: []
  /** Whether the window can be seen has changed: it was hidden, minimised, shown or restored. */
  seenChanged: [isSeen: boolean]
  pageLoaded: []
  /** A frame inside the page wanted to show another site in the whole window. The page stays. */
  foreignPageRefused: [url: string]
  loadFailed: [report: { code: number; description: string; url: string }]
  pageGone: [report: { reason: string; exitCode: number }]
  pageUnresponsive: []
  pageResponsive: []
}

export interface DesktopWindow extends EventEmitter<WindowEvents> {
  readonly isDestroyed: boolean
  readonly isVisible: boolean
  readonly isMinimized: boolean
  readonly isMaximized: boolean
  readonly isFullScreen: boolean
  /** The page's process has ended, and no page has been loaded since. */
  readonly isPageGone: boolean
  /** Outer position and size, in unzoomed pixels. */
  boundsGet(): Rectangle
  /** Of a maximised window, these are the bounds to which it is restored. */
  boundsSet(bounds: Rectangle): void
  /** Size of the area that shows the page, in unzoomed pixels. */
  contentSizeGet(): { width: number; height: number }
  minimumSizeSet(width: number, height: number): void
  show(): void
  hide(): void
  focus(): void
  minimize(): void
  restore(): void
  maximize(): void
  unmaximize(): void
  fullScreenSet(isFullScreen: boolean): void
  /** Emits `closeRequested`, as the close button of the system does. */
  close(): void
  destroy(): void
  /** Opens a page of the program's own origin, such as `/auth/`. Fails when it cannot be loaded. */
  pageLoad(path: string): Promise<void>
  pageReload(): void
  /** Evaluates an expression in the page and returns its value. */
  pageEvaluate<Value>(expression: string): Promise<Value>
  /** Sends an event to the page's bridge; dropped while no page listens. */
  eventSend(event: string, ...values: unknown[]): void
  zoomFactorGet(): number
  /** Settles when the page has its new size, or after a second. */
  zoomFactorSet(factor: number): Promise<void>
  developerToolsOpen(): void
}

export interface MessageBox {
  kind: 'info' | 'warning' | 'error'
  title: string
  message: string
  detail?: string
  /** The first is the default. */
  buttons: string[]
}

/** Lets the player pick one file or one folder. */
export interface PathDialog {
  kind: 'file' | 'folder'
  title: string
  /** The folder in which the dialog opens. */
  startPath?: string
  /** Which files are shown; "*" among the extensions stands for all. */
  filters?: { name: string; extensions: string[] }[]
}

/**
 * A small window without a bridge that shows one fixed document, such as the progress of a required update. Where the
 * system allows it, only the program closes it.
 */
export interface NoticeWindow {
  readonly isDestroyed: boolean
  titleSet(title: string): Promise<void>
  evaluate(expression: string): Promise<unknown>
  destroy(): void
}

export interface Tray {
  /** False while nothing shows the icon: the desktop's panel or the icon's helper process has ended. */
  readonly isShown: boolean
  menuSet(entries: ({ label: string; onClick(): void } | 'separator')[]): void
  destroy(): void
}

export interface TrayOptions {
  iconPath: string
  tooltip: string
  onActivate(): void
  onShownChange(): void
}

/** A web page drawn over the window, sandboxed and without a bridge, with its own history. */
export interface PageView extends EventEmitter<{ navigated: [] }> {
  readonly isDestroyed: boolean
  boundsSet(bounds: Rectangle): void
  urlLoad(url: string): Promise<void>
  urlGet(): string
  historyGet(): Promise<{ canGoBack: boolean; canGoForward: boolean }>
  goBack(): Promise<void>
  goForward(): Promise<void>
  reload(): Promise<void>
  evaluate<Value>(expression: string): Promise<Value>
  destroy(): void
}

/** A page that is never shown, for what only a browser can do. */
export interface HiddenPage extends EventEmitter<{ closed: [] }> {
  readonly isDestroyed: boolean
  urlLoad(url: string): Promise<void>
  evaluate<Value>(expression: string): Promise<Value>
  destroy(): void
}

export interface DesktopEvents {
  /** Somebody started the program a second time. */
  secondStart: []
  /** Every window has closed, and every hidden page has done its work. */
  windowsAllClosed: []
  /** `quit` was called, or the system asks the program to end. */
  beforeQuit: []
  /** A helper process of the browser is gone. */
  childProcessGone: [report: { type: string; reason: string; exitCode: number; serviceName?: string; name?: string }]
}

/** A request of a page to another site. */
export interface SentRequest {
  url: string
  method: string
  headers: Record<string, string>
  body: Buffer
}

/** Answers requests of the pages in the site's place. Null lets the browser send one itself. */
export interface RequestRule {
  /** With "*" for any text. */
  urlPattern: string
  answer(request: SentRequest): Promise<{ status: number; headers: Record<string, string>; body: Buffer } | null>
}

export interface ViewOptions {
  /** Name of a store of its own for cookies and the like. */
  partition: string | null
  /** Applies to all views of the partition; only the first view's rule is used. */
  requestRule?: RequestRule | null
}

export interface Desktop extends EventEmitter<DesktopEvents> {
  /** True for the one program that may run on this user-data folder. */
  instanceLockTake(): Promise<boolean>
  /** Starts the browser process. Windows and displays can be asked for when `ready` has settled. */
  start(switches: string[]): Promise<{ ready: Promise<void> }>
  /** Has to be set before the start. */
  requestRuleSet(rule: RequestRule): void
  displaysGet(): Display[]
  windowCreate(options: WindowOptions): Promise<DesktopWindow>
  windowsGet(): DesktopWindow[]
  messageBoxShow(box: MessageBox): Promise<number | null>
  /** Returns the chosen path, or null when the player picked none. */
  pathDialogShow(dialog: PathDialog): Promise<string | null>
  noticeWindowOpen(options: { width: number; height: number; title: string; html: string }): Promise<NoticeWindow>
  trayCreate(options: TrayOptions): Promise<Tray>
  viewCreate(window: DesktopWindow, options: ViewOptions): Promise<PageView>
  hiddenPageOpen(options: ViewOptions): Promise<HiddenPage>
  /** Hands a web address to the system's browser. */
  externalOpen(url: string): Promise<void>
  metricsGet(): Promise<ProcessMetric[]>
  gpuInfoGet(): Promise<unknown>
  versionsGet(): Record<string, string>
  /** Emits `beforeQuit`, asks the open windows to close, and ends the process once they have. */
  quit(): void
  /** Adds what the end of the program waits for after `quit`, though not for long. */
  quitWaitFor(work: () => Promise<unknown>): void
  /** Ends the process at once, whatever is open. */
  exit(code?: number): void
}
