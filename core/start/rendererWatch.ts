// Logs what happens to the window's page, and reloads it after a crash. After a second crash within a minute a message
// box asks the player: the window would only show Chromium's crash page, without the UI's title bar and its buttons.
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'
import { appMetricsSummary } from '../window/appMetricsSummary'

// Without this pause, a page that crashes at its start would be reloaded endlessly.
const RELOAD_PAUSE_MS = 60_000
const METRICS_INTERVAL_MS = 3_600_000

export function rendererWatchInstall(
  desktop: Desktop,
  window: DesktopWindow,
  logger: Pick<LoggerApi, 'info' | 'warn' | 'error'>,
  now = Date.now,
) {
  let reloadedAt = 0

  window.on('pageGone', async (report) => {
    const metrics = await appMetricsSummary(desktop)
    logger.error(`[VANTOR WINDOW] render-process-gone ${JSON.stringify(report)} metrics=${metrics}`)
    if (report.reason === 'clean-exit' || window.isDestroyed) return
    if (now() - reloadedAt < RELOAD_PAUSE_MS) {
      logger.error('[VANTOR WINDOW] renderer crashed again within 60s; not reloading')
      window.hide()
      if (!(await isReloadWanted(desktop))) return desktop.quit()
      window.once('pageLoaded', () => window.show())
    }
    reloadedAt = now()
    logger.warn('[VANTOR WINDOW] reloading crashed renderer')
    window.pageReload()
  })
  window.on('pageUnresponsive', async () =>
    logger.warn(`[VANTOR WINDOW] renderer unresponsive metrics=${await appMetricsSummary(desktop)}`),
  )
  window.on('pageResponsive', () => logger.info('[VANTOR WINDOW] renderer responsive again'))
  window.on('loadFailed', ({ code, description, url }) =>
    logger.error(`[VANTOR WINDOW] did-fail-load ${code} ${description} ${url}`),
  )
  window.on('hidden', () => logger.info('[VANTOR WINDOW] hidden'))
  window.on('shown', () => logger.info('[VANTOR WINDOW] shown'))
  desktop.on('childProcessGone', (report) => {
    if (report.type !== 'GPU') logger.error(`[VANTOR CHILD PROCESS GONE] ${JSON.stringify(report)}`)
  })
  setInterval(
    async () => logger.info(`[VANTOR METRICS] ${await appMetricsSummary(desktop)}`),
    METRICS_INTERVAL_MS,
  ).unref()
}

async function isReloadWanted(desktop: Pick<Desktop, 'messageBoxShow'>): Promise<boolean> {
  const answer = await desktop
    .messageBoxShow({
      kind: 'error',
      title: 'Vantor has crashed',
      message: 'Vantor has crashed twice within a minute.',
      detail: 'Try again, or quit and start it anew.',
      buttons: ['Try again', 'Quit'],
    })
    .catch(() => null) // If no message can be shown, the program quits: its window is hidden.
  return answer === 0
}
