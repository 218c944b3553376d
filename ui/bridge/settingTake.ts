/** Reads a global that the window set for the bridge alone, and removes it before the page's own scripts run. */
export function settingTake<Value>(name: string): Value | undefined {
  const holder = globalThis as unknown as Record<string, Value | undefined>
  const value = holder[name]
  delete holder[name]
  return value
}
