// Writes down what happens to the window's page, and brings back a page that crashed.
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
      return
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
