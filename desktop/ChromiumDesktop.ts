// The desktop over an installed browser. It names the parts; each lives in a folder of its own.
import { EventEmitter } from 'node:events'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { PAGE_ORIGIN } from '../common/bridge/pageMessages'
import { BrowserProcess } from './browser/BrowserProcess'
import { leftOverEnd } from './browser/leftOverEnd'
import type {
  Desktop,
  DesktopEvents,
  DesktopWindow,
  Display,
  MessageBox,
  NoticeWindow,
  PageView,
  ProcessMetric,
  Tray,
  TrayOptions,
  WindowOptions,
} from './Desktop'
import { PageServer } from './pages/PageServer'
import { BrowserWindow } from './window/BrowserWindow'
import { WindowOpener } from './window/WindowOpener'
import { X11Display } from './x11/X11Display'

export interface DesktopOptions {
  /** Holds the browser's profile and the lock, besides the program's own data. */
  userDataFolder: string
  /** The program's own folder, with its `resources/`. */
  programFolder: string
  /** The built pages of the UI. */
  uiFolder: string
}

const SWITCHES = ['--no-startup-window', '--class=vantor', '--auto-accept-this-tab-capture']
const END_LIMIT_MS = 3000

interface Started {
  browser: BrowserProcess
  display: X11Display | null
  opener: WindowOpener
}

export class ChromiumDesktop extends EventEmitter<DesktopEvents> implements Desktop {
  private readonly server: PageServer
  private readonly windows: BrowserWindow[] = []
  private started: Started | null = null
  private versions: Record<string, string> = {}

  constructor(private readonly options: DesktopOptions) {
    super()
    this.server = new PageServer(options.uiFolder, join(options.programFolder, 'resources', 'icons', '256x256.png'))
  }

  async instanceLockTake(): Promise<boolean> {
    return true
  }

  async start(switches: string[]) {
    const profileFolder = join(this.options.userDataFolder, 'browser')
    await leftOverEnd(profileFolder)
    // Under Wayland, too, the X server's way is the one that gives a window without a frame.
    const display = process.platform === 'linux' && process.env.DISPLAY ? await X11Display.open() : null
    const platformSwitches = display ? ['--ozone-platform=x11'] : []
    const browser = new BrowserProcess({ profileFolder, switches: [...SWITCHES, ...platformSwitches, ...switches] })
    const [{ product, jsVersion }] = await Promise.all([
      browser.send<{ product: string; jsVersion: string }>('Browser.getVersion'),
      browser.send('Target.setDiscoverTargets', { discover: true }),
      this.server.start(browser),
      this.loopbackAllow(browser),
    ])
    this.versions = { browser: product.replace(/^.*\//, ''), browserScript: jsVersion, node: process.versions.node }
    this.started = { browser, display, opener: new WindowOpener(browser, display) }
  }

  displaysGet(): Display[] {
    const screen = this.started?.display?.display.screen[0]
    const bounds = { x: 0, y: 0, width: screen?.pixel_width ?? 1920, height: screen?.pixel_height ?? 1080 }
    return [{ bounds, workArea: bounds, scaleFactor: 1 }]
  }

  async windowCreate(options: WindowOptions): Promise<DesktopWindow> {
    const { session, frame } = await this.startedGet().opener.open(options.bounds)
    const window = await BrowserWindow.create(session, frame, options, this.server)
    this.windows.push(window)
    window.once('closed', () => {
      this.windows.splice(this.windows.indexOf(window), 1)
      if (!this.windows.length) this.emit('windowsAllClosed')
    })
    return window
  }

  windowsGet(): DesktopWindow[] {
    return [...this.windows]
  }

  messageBoxShow(_box: MessageBox): Promise<number | null> {
    throw new Error('Not built yet')
  }

  noticeWindowOpen(_options: { width: number; height: number; title: string; html: string }): Promise<NoticeWindow> {
    throw new Error('Not built yet')
  }

  async trayCreate(_options: TrayOptions): Promise<Tray> {
    throw new Error('Not built yet')
  }

  viewCreate(_window: DesktopWindow, _options: { partition: string | null }): Promise<PageView> {
    throw new Error('Not built yet')
  }

  async externalOpen(_url: string) {
    throw new Error('Not built yet')
  }

  async metricsGet(): Promise<ProcessMetric[]> {
    return []
  }

  gpuInfoGet(): Promise<unknown> {
    return this.startedGet().browser.send('SystemInfo.getInfo')
  }

  versionsGet() {
    return { ...this.versions }
  }

  quit() {
    this.emit('beforeQuit')
    for (const window of this.windows) window.close()
    if (!this.windows.length) this.end()
  }

  exit(code = 0) {
    // The browser ends by itself when its pipe closes.
    process.exit(code)
  }

  /** A browser that closes by itself has stored everything that its pages stored. */
  private async end() {
    const { browser } = this.started ?? {}
    if (browser?.isRunning) {
      const gone = new Promise((resolve) => browser.once('exit', resolve))
      browser.send('Browser.close').catch(() => {})
      await Promise.race([gone, delay(END_LIMIT_MS)])
    }
    this.exit()
  }

  private startedGet(): Started {
    if (!this.started) throw new Error('The desktop has not been started.')
    return this.started
  }

  /** The program's own servers run on this computer, and pages may reach them only when they are allowed to. */
  private async loopbackAllow(browser: BrowserProcess) {
    const permission = { name: 'loopback-network' }
    // Browsers that do not know the permission do not ask for it either.
    await browser.send('Browser.setPermission', { permission, setting: 'granted', origin: PAGE_ORIGIN }).catch(() => {})
  }
}
