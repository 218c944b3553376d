// Writes down what happens to the window's page, and brings back a page that crashed. When it crashes again at once, the
// player decides: the window would show the browser's own crash page, and has no buttons without the UI.
import type { Desktop, DesktopWindow } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'
import { appMetricsSummary } from '../window/appMetricsSummary'

// A page that crashes again at once would crash for ever.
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
    .catch(() => null) // Without a message, nobody would see that the program still runs.
  return answer === 0
}
