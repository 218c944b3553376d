import { statSync } from 'node:fs'
import type { Desktop, Tray } from '../../../desktop/Desktop'
import { loggerGet } from '../../system/LoggerApi'
import { isSteamDeckSession } from '../../system/steamDeckSession'

export interface TrayHandlers {
  onShowWindow(): void
  onQuit(): void
  /** The icon has appeared or gone. */
  onActiveChange(isActive: boolean): void
}

// A program that starts at sign-in may run before the desktop's panel does.
const RETRIES = 6
const RETRY_MS = 10_000

/** The program's icon in the system tray, which brings a hidden window back. */
export class TrayApi {
  private tray: Tray | null = null
  private isStarting = false

  constructor(
    private readonly desktop: Pick<Desktop, 'trayCreate'>,
    private readonly iconPath: string,
    private readonly handlers: TrayHandlers,
  ) {}

  static isSupported(): boolean {
    return !isSteamDeckSession()
  }

  /** Never fails: without an icon, closing the window ends the program instead of hiding it. */
  async init(retriesLeft = RETRIES): Promise<void> {
    const logger = loggerGet()
    if (!TrayApi.isSupported()) {
      logger.info('apiTray: skipping tray creation (unsupported environment)')
      return
    }
    if (this.tray || this.isStarting) return
    this.isStarting = true
    try {
      if (!statSync(this.iconPath, { throwIfNoEntry: false })?.size)
        logger.warn(`apiTray: tray icon image is empty at ${this.iconPath}`)
      this.tray = await this.desktop.trayCreate({
        iconPath: this.iconPath,
        tooltip: 'Vantor',
        onActivate: () => this.handlers.onShowWindow(),
        onShownChange: () => this.tray && this.handlers.onActiveChange(this.isActive()),
      })
      this.refreshMenu()
      this.handlers.onActiveChange(this.isActive())
    } catch (error) {
      this.destroy()
      if (retriesLeft === RETRIES) logger.error(`apiTray: failed to initialize tray (${(error as Error).message})`)
      if (retriesLeft > 0) setTimeout(() => this.init(retriesLeft - 1), RETRY_MS).unref()
    } finally {
      this.isStarting = false
    }
  }

  /** Whether the icon can bring a hidden window back. */
  isActive(): boolean {
    return this.tray?.isShown ?? false
  }

  refreshMenu() {
    this.tray?.menuSet([
      { label: 'Open Vantor', onClick: () => this.handlers.onShowWindow() },
      'separator',
      { label: 'Quit', onClick: () => this.handlers.onQuit() },
    ])
  }

  destroy() {
    this.tray?.destroy()
    this.tray = null
  }
}
