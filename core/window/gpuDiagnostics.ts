import type { Desktop } from '../../desktop/Desktop'
import type { LoggerApi } from '../system/LoggerApi'

type Logger = Pick<LoggerApi, 'info' | 'error'>

const SWITCHES = [
  'disable-gpu',
  'disable-gpu-compositing',
  'disable-gpu-rasterization',
  'disable-webgl',
  'disable-accelerated-2d-canvas',
  'use-gl',
  'use-angle',
  'in-process-gpu',
  'ignore-gpu-blocklist',
  'enable-unsafe-swiftshader',
]

export function gpuDiagnosticsInstall(desktop: Desktop, logger: Logger) {
  desktop.on('childProcessGone', ({ type, reason, exitCode, serviceName, name }) => {
    if (type !== 'GPU') return
    logger.error(`[VANTOR GPU PROCESS GONE] ${JSON.stringify({ reason, exitCode, serviceName, name })}`)
  })
}

interface GpuInfo {
  gpu?: { devices?: unknown; featureStatus?: Record<string, string> }
  commandLine?: string
}

/** Writes one line about the computer's graphics, once the browser process runs. */
export async function gpuDiagnosticsLog(desktop: Desktop, logger: Logger) {
  try {
    const info = (await desktop.gpuInfoGet()) as GpuInfo
    const featureStatus = info.gpu?.featureStatus ?? null
    const compositing = featureStatus?.gpu_compositing
    const record = {
      generatedAt: new Date().toISOString(),
      runtime: { ...desktop.versionsGet(), platform: process.platform, architecture: process.arch },
      hardwareAccelerationEnabled: compositing ? compositing.startsWith('enabled') : null,
      featureStatus,
      commandLineSwitches: switchesRead(info.commandLine ?? ''),
      basicGpuInfo: info.gpu?.devices ?? null,
      completeGpuInfo: info,
    }
    logger.info(`[VANTOR GPU DIAGNOSTICS] ${JSON.stringify(record)}`)
  } catch (error) {
    const report = error instanceof Error ? { name: error.name, message: error.message, stack: error.stack } : error
    logger.error(`[VANTOR GPU DIAGNOSTICS FAILED] ${JSON.stringify(report)}`)
  }
}

function switchesRead(commandLine: string) {
  return Object.fromEntries(
    SWITCHES.map((name) => {
      const match = new RegExp(`(?:^|\\s)--${name}(?:=(\\S*))?(?=\\s|$)`).exec(commandLine)
      return [`--${name}`, { present: match !== null, value: match?.[1] ?? null }]
    }),
  )
}
