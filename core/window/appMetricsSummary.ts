import type { Desktop } from '../../desktop/Desktop'

/** One text about every process of the program, for log lines. */
export async function appMetricsSummary(desktop: Pick<Desktop, 'metricsGet'>): Promise<string> {
  try {
    const metrics = await desktop.metricsGet()
    return metrics
      .map(
        ({ type, processId, workingSetKb, cpuPercent }) =>
          `${type}:${processId}:${Math.round(workingSetKb / 1024)}MB:${cpuPercent.toFixed(1)}%`,
      )
      .join(' ')
  } catch (error) {
    // The metrics are only an addition to a log line about a crash, which must be written in any case.
    return `unavailable (${(error as Error).message})`
  }
}
