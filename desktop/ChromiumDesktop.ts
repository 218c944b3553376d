// The desktop shell over an installed browser. It puts together the parts, each of which has a folder of its own.
import { EventEmitter } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { PAGE_ORIGIN } from '../common/bridge/pageMessages'
import { BrowserProcess } from './browser/BrowserProcess'
import type {
  Desktop,
  DesktopEvents,
  DesktopWindow,
  Display,
  HiddenPage,
  MessageBox,
  NoticeWindow,
  PageView,
  PathDialog,
  RequestRule,
  Tray,
  TrayOptions,
  ViewOptions,
  WindowOptions,
} from './Desktop'
import { messageBoxShow } from './dialogs/messageBoxShow'
import { pathDialogShow } from './dialogs/pathDialogShow'
import { type NoticeOptions, SmallWindow } from './dialogs/SmallWindow'
import { externalOpen } from './externalOpen'
import { InstanceLock } from './instance/InstanceLock'
import { PageServer } from './pages/PageServer'
import { silentPortOpen } from './pages/silentPortOpen'
import { ProcessWatch } from './processes/ProcessWatch'
import { trayCreate } from './tray/trayCreate'
import { ViewBrowsers } from './view/ViewBrowsers'
import { BrowserWindow } from './window/BrowserWindow'
import { displaysReadFromPage } from './window/displaysReadFromPage'
import { PageZoom } from './window/PageZoom'
import { NO_WINDOW_SWITCH, WindowOpener } from './window/WindowOpener'
import { ZOOM_WORKER_SWITCH } from './window/zoomWorkerOpen'
import { activeWindowGet } from './x11/activeWindowGet'
import { displaysRead } from './x11/displaysRead'
import { X11Display } from './x11/X11Display'

export interface DesktopOptions {
  /** Holds the browser's profile and the lock, besides the program's own data. */
  userDataFolder: string
  /** The program's own folder, with its `resources/`. */
  programFolder: string
  /** The built pages of the UI. */
  uiFolder: string
}

const SWITCHES = [NO_WINDOW_SWITCH, '--class=vantor', '--auto-accept-this-tab-capture']
const DISPLAYS_INTERVAL_MS = 5000
const LAST_WORK_LIMIT_MS = 10_000

interface Started {
  browser: BrowserProcess
  display: X11Display | null
  opener: WindowOpener
  processes: ProcessWatch
  zoom: PageZoom
}

export class ChromiumDesktop extends EventEmitter<DesktopEvents> implements Desktop {
  private readonly server: PageServer
  private readonly windows: BrowserWindow[] = []
  private readonly hiddenPages = new Set<HiddenPage>()
  /** The last window has closed, but a hidden page may still be at work. */
  private areWindowsClosed = false
  private starting: Promise<{ ready: Promise<void> }> | null = null
  private started: Started | null = null
  private readonly lock: InstanceLock
  private readonly viewBrowsers: ViewBrowsers
  private isQuitting = false
  /** Set in tests, which can answer the program's own file dialogs but not those of the system. */
  private isDriven = false
  private ended: Promise<unknown> | null = null
  private readonly lastWork: (() => Promise<unknown>)[] = []
  private displays: Display[] = []
  private versions: Record<string, string> = {}

  constructor(private readonly options: DesktopOptions) {
    super()
    this.lock = new InstanceLock(options.userDataFolder, () => this.secondStartTake())
    this.viewBrowsers = new ViewBrowsers(join(options.userDataFolder, 'browser-views'))
    this.server = new PageServer(options.uiFolder, join(options.programFolder, 'resources', 'icons', '256x256.png'))
  }

  instanceLockTake() {
    return this.lock.take()
  }

  requestRuleSet(rule: RequestRule) {
    this.server.requestRuleSet(rule)
  }

  /** Starts the browser at the first call; later calls answer the same promise. */
  start(switches: string[]) {
    this.starting ??= this.browserStart(switches, join(this.options.userDataFolder, 'browser'))
    return this.starting
  }

  private async browserStart(switches: string[], profileFolder: string) {
    this.isDriven = switches.some((value) => value.startsWith('--remote-debugging-port'))
    if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY)
      throw new Error('There is no screen for the window: neither DISPLAY nor WAYLAND_DISPLAY is set.')
    const display = await this.displayOpen()
    const platformSwitches = display
      ? ['--ozone-platform=x11', `--force-device-scale-factor=${display.scaleFactor}`]
      : process.platform === 'linux'
        ? ['--ozone-platform=wayland', ZOOM_WORKER_SWITCH]
        : []
    const originSwitch = `--host-resolver-rules=MAP ${new URL(PAGE_ORIGIN).hostname} 127.0.0.1:${await silentPortOpen()}`
    const browser = await BrowserProcess.start({
      profileFolder,
      switches: [...SWITCHES, originSwitch, ...platformSwitches, ...switches],
    })
    const ready = this.browserAwait(browser, display)
    ready.catch(() => {}) // reported to those who await it
    return { ready }
  }

  /** Also used under Wayland (XWayland), because only X11 gives a window without a frame, and one that can be hidden. */
  private async displayOpen(): Promise<X11Display | null> {
    const { DISPLAY, WAYLAND_DISPLAY } = process.env
    if (process.platform !== 'linux' || !DISPLAY) return null
    try {
      return await X11Display.open()
    } catch (error) {
      if (WAYLAND_DISPLAY) return null // XWayland does not run.
      throw new Error(`The screen ${DISPLAY}, which DISPLAY names, cannot be used: ${(error as Error).message}`)
    }
  }

  private async browserAwait(browser: BrowserProcess, display: X11Display | null) {
    const opener = new WindowOpener(browser, display)
    const displaysRefresh = async () => {
      this.displays = await (display ? displaysRead(display) : opener.started.then(() => displaysReadFromPage(browser)))
    }
    const [{ product, jsVersion }] = await Promise.all([
      browser.send<{ product: string; jsVersion: string }>('Browser.getVersion'),
      browser.send('Target.setDiscoverTargets', { discover: true }),
      this.server.start(browser),
      this.loopbackAllow(browser),
      displaysRefresh(),
    ])
    this.versions = { browser: product.replace(/^.*\//, ''), browserScript: jsVersion, node: process.versions.node }
    const processes = new ProcessWatch(browser)
    processes.on('childProcessGone', (report) => this.emit('childProcessGone', report))
    // All windows close with the browser; the log then says why.
    browser.once('exit', () => {
      if (!this.ended && this.windows.length)
        this.emit('childProcessGone', { type: 'Browser', reason: 'gone', exitCode: -1 })
    })
    this.started = { browser, display, opener, processes, zoom: new PageZoom(() => opener.settingsOpen()) }
    // Quitting lets the page store its data first. A signal may arrive twice: Ctrl+C reaches every process of a
    // terminal, and `npm start` passes it on as well.
    for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) process.on(signal, () => this.quit())
    setInterval(() => displaysRefresh().catch(() => {}), DISPLAYS_INTERVAL_MS).unref()
  }

  displaysGet(): Display[] {
    return this.displays
  }

  async windowCreate(options: WindowOptions): Promise<DesktopWindow> {
    const { opener, zoom } = this.startedGet()
    const window = await BrowserWindow.create(await opener.open(options.bounds), options, this.server, zoom)
    this.windows.push(window)
    window.once('closed', () => {
      this.windows.splice(this.windows.indexOf(window), 1)
      this.areWindowsClosed = !this.windows.length
      if (this.areWindowsClosed) this.windowsEnd()
    })
    return window
  }

  private windowsEnd() {
    if (this.hiddenPages.size && !this.isQuitting) return
    this.emit('windowsAllClosed')
    if (this.isQuitting) this.end()
  }

  /** False when there is no window left to show: the new start then takes the place of this program. */
  private secondStartTake(): boolean {
    if (this.areWindowsClosed) this.quit()
    else this.emit('secondStart')
    return !this.areWindowsClosed
  }

  windowsGet(): DesktopWindow[] {
    return [...this.windows]
  }

  async messageBoxShow(box: MessageBox) {
    return messageBoxShow(await this.smallWindowHostGet(), box)
  }

  async pathDialogShow(dialog: PathDialog) {
    const place = await this.smallWindowHostGet()
    const { browser, display } = this.startedGet()
    const parent = display && (await activeWindowGet(display, browser))
    return pathDialogShow({ ...place, parent, isNativeWanted: !this.isDriven }, dialog)
  }

  async noticeWindowOpen(options: NoticeOptions): Promise<NoticeWindow> {
    return SmallWindow.open(await this.smallWindowHostGet(), options)
  }

  async trayCreate(options: TrayOptions): Promise<Tray> {
    if (process.platform === 'linux' && !this.startedGet().display)
      throw new Error('Under Wayland, no program can bring a hidden window back')
    return trayCreate(options)
  }

  viewCreate(window: DesktopWindow, options: ViewOptions): Promise<PageView> {
    if (!(window instanceof BrowserWindow)) throw new Error('Not a window of this desktop')
    return this.viewBrowsers.viewCreate(window, options.partition ?? 'default', options.requestRule)
  }

  async hiddenPageOpen(options: ViewOptions): Promise<HiddenPage> {
    const page = await this.viewBrowsers.hiddenPageOpen(options.partition ?? 'default', options.requestRule)
    this.hiddenPages.add(page)
    page.once('closed', () => {
      this.hiddenPages.delete(page)
      if (this.areWindowsClosed && !this.isQuitting) this.windowsEnd()
    })
    return page
  }

  externalOpen(url: string) {
    return externalOpen(url)
  }

  metricsGet() {
    return this.startedGet().processes.metricsGet()
  }

  gpuInfoGet(): Promise<unknown> {
    return this.startedGet().browser.send('SystemInfo.getInfo')
  }

  versionsGet() {
    return { ...this.versions }
  }

  quit() {
    this.isQuitting = true
    this.emit('beforeQuit')
    for (const window of this.windowsGet()) window.close()
    if (!this.windows.length) this.end()
  }

  quitWaitFor(work: () => Promise<unknown>) {
    this.lastWork.push(work)
  }

  exit(code = 0) {
    // The browser ends by itself when its pipe closes.
    process.exit(code)
  }

  /** Waits for the browsers, which write local storage and cookies to the disk before they end. */
  private end() {
    this.ended ??= Promise.all([this.browsersClose(), this.lastWorkDo()]).finally(() => this.exit())
  }

  private async lastWorkDo() {
    const done = Promise.allSettled(this.lastWork.map((work) => work()))
    await Promise.race([done, delay(LAST_WORK_LIMIT_MS)])
  }

  private async browsersClose() {
    // A start that comes now waits until this process has ended, and then opens its own window.
    this.lock.listeningStop()
    const { browser } = this.started ?? {}
    this.started = null
    await Promise.all([browser?.close(), this.viewBrowsers.close()])
  }

  /** Starts the browser if needed: a message box may report why the program cannot start. */
  private async smallWindowHostGet() {
    try {
      await (await this.start([])).ready
    } catch {
      // The browser cannot start without a writable profile folder. A temporary one lets it show the message all the
      // same; on Linux it lies in memory, in case the disk is full.
      const spareFolder = mkdtempSync(join(process.env.XDG_RUNTIME_DIR || tmpdir(), 'vantor-'))
      process.once('exit', () => {
        const { browser } = this.started ?? {}
        browser?.kill()
        try {
          for (const folder of [spareFolder, browser?.profileFolder ?? spareFolder])
            rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
        } catch {} // The browser's helper processes may still be writing; a rest in the temporary folder does no harm.
      })
      this.starting = this.browserStart([], spareFolder)
      await (await this.starting).ready
    }
    return { opener: this.startedGet().opener, workArea: this.displays[0].workArea }
  }

  private startedGet(): Started {
    if (!this.started) throw new Error('The desktop has not been started.')
    return this.started
  }

  /** Lets the UI's pages send requests to the program's servers on this computer without a permission prompt. */
  private async loopbackAllow(browser: BrowserProcess) {
    const permission = { name: 'loopback-network' }
    // Older browsers do not have this permission and need none.
    await browser.send('Browser.setPermission', { permission, setting: 'granted', origin: PAGE_ORIGIN }).catch(() => {})
  }
}
