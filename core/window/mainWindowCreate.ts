import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import type { RequestChannel } from '../channel/RequestChannel'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import {
  windowBoundsCentre,
  windowBoundsLoad,
  windowBoundsRestored,
  windowBoundsTrack,
  windowMinimumSizeGet,
} from './windowBounds'
import { windowControlsInstall } from './windowControls'

export interface MainWindowOptions {
  channel: RequestChannel
  store: LocalStorageApi
  pageScript: string
  hasDeveloperTools: boolean
  isHidden: boolean
}

const BACKGROUND_COLOUR = '#0d1117'

/** Opens the program's one window, hidden until its first page has painted. */
export async function mainWindowCreate(desktop: Desktop, options: MainWindowOptions): Promise<DesktopWindow> {
  const displays = desktop.displaysGet()
  const minimum = windowMinimumSizeGet(displays)
  const saved = windowBoundsLoad(options.store)
  const restored = saved && !saved.isMaximized ? windowBoundsCentre(saved, minimum, displays) : null
  const window = await desktop.windowCreate({
    bounds: restored ?? displays[0]?.workArea ?? { x: 0, y: 0, ...minimum },
    minimumSize: minimum,
    backgroundColour: BACKGROUND_COLOUR,
    hasDeveloperTools: options.hasDeveloperTools,
    pageScript: options.pageScript,
    handlers: options.channel,
  })
  window.once('readyToShow', () => {
    // Whoever has started the program again meanwhile wants to see its window.
    const isWanted = !options.isHidden || window.isVisible
    if (!restored) {
      window.maximize()
      const bounds = windowBoundsRestored(minimum, displays)
      if (bounds) window.boundsSet(bounds)
    }
    if (isWanted) window.show()
    else window.hide()
    // A window that is closed before it was shown has not been maximised yet.
    windowBoundsTrack(window, options.store, minimum, desktop)
  })
  windowControlsInstall(window, options.channel, () => windowMinimumSizeGet(desktop.displaysGet()))
  return window
}
