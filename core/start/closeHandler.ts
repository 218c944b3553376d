// Decides what a request to close the window does: hide it to the tray, or close it after its page has stored its data.
import { StorageKey } from '../../common/enumerations'
import type { AppSettings } from '../../common/records/appSettings'
import type { DesktopWindow } from '../../desktop/Desktop'
import type { RequestChannel } from '../channel/RequestChannel'
import type { LocalStorageApi } from '../stores/LocalStorageApi'
import type { LoggerApi } from '../system/LoggerApi'
import type { TrayApi } from '../window/tray/TrayApi'
import type { ProgramState } from './ProgramState'

// A hung page never confirms the flush, and the player must still be able to close the window.
const FLUSH_LIMIT_MS = 4000

export interface CloseParts {
  window: DesktopWindow
  channel: Pick<RequestChannel, 'messageHandle'>
  store: Pick<LocalStorageApi, 'get'>
  tray: Pick<TrayApi, 'isActive'>
  logger: Pick<LoggerApi, 'warn'>
  state: Pick<ProgramState, 'isQuitting'>
}

export function closeHandlerInstall({ window, channel, store, tray, logger, state }: CloseParts) {
  let flushTimer: NodeJS.Timeout | undefined

  window.on('closeRequested', () => {
    const settings = store.get(StorageKey.APP_SETTINGS) as Partial<AppSettings> | undefined
    if (!state.isQuitting && settings?.closeToTray !== false && tray.isActive()) {
      window.hide()
      return
    }
    if (flushTimer) return
    if (window.isPageGone) return window.destroy() // a crashed page stores nothing
    flushTimer = setTimeout(() => {
      if (window.isDestroyed) return
      logger.warn(`[VANTOR WINDOW] renderer did not confirm data flush within ${FLUSH_LIMIT_MS}ms; closing anyway`)
      window.destroy()
    }, FLUSH_LIMIT_MS)
    window.eventSend('app-request-user-file-data-flush')
  })

  channel.messageHandle('app-user-file-data-flush-done', () => {
    clearTimeout(flushTimer)
    if (!window.isDestroyed) window.destroy()
  })
}
