// Brings the errors of the UI into the program's log files: what is written with `console.error`, and what nobody
// caught. `main.tsx` imports it before everything else, so that it also hears of modules that fail while they load.
import { uiLogAdd } from './uiLog'

const TEXT_LENGTH_MAX = 4000

// A screen that fails at every frame would fill the disk.
const ENTRIES_MAX = 30
const ENTRIES_PERIOD_MS = 60_000

let periodStartedAt = 0
let entriesCount = 0

const consoleError = console.error
console.error = (...values: unknown[]) => {
  consoleError(...values)
  errorLog(values)
}
window.addEventListener('error', ({ message, error }) => {
  // ResizeObserver notices are no errors: the browser only measures again in the next frame.
  if (!message.startsWith('ResizeObserver loop')) errorLog(['[Window] Nobody caught:', error ?? message])
})
window.addEventListener('unhandledrejection', ({ reason }) => errorLog(['[Window] Nobody caught:', reason]))

function errorLog(values: unknown[]): void {
  const now = Date.now()
  if (now - periodStartedAt >= ENTRIES_PERIOD_MS) {
    if (entriesCount > ENTRIES_MAX) uiLogAdd('error', `${entriesCount - ENTRIES_MAX} more errors were not logged.`)
    periodStartedAt = now
    entriesCount = 0
  }
  if (++entriesCount <= ENTRIES_MAX) uiLogAdd('error', values.map(valueText).join(' ').slice(0, TEXT_LENGTH_MAX))
}

function valueText(value: unknown): string {
  if (value instanceof Error) return value.stack || String(value)
  if (typeof value !== 'object' || value === null) return String(value)
  try {
    return JSON.stringify(value)
  } catch {
    return String(value)
  }
}
