// Cores call `setImmediate`, which browsers do not have.
type Global = { setImmediate?: unknown }

const waiting: (() => void)[] = []
let channel: MessageChannel | null = null

/**
 * Each message runs the oldest waiting callback as a task of its own, after the code that is
 * running now.
 */
function setImmediateShim(callback: (...values: unknown[]) => void, ...values: unknown[]): number {
  channel ??= new MessageChannel()
  channel.port1.onmessage = () => waiting.shift()?.()
  waiting.push(() => callback(...values))
  channel.port2.postMessage(null)
  // Not a handle: a callback cannot be cancelled.
  return 0
}

/**
 * Leaves a `setImmediate` that already exists.
 */
export function setImmediateShimInstall() {
  const scope = globalThis as Global
  scope.setImmediate ??= setImmediateShim
}

/**
 * Takes away only the shim itself.
 */
export function setImmediateShimRemove() {
  const scope = globalThis as Global
  if (scope.setImmediate === setImmediateShim) delete scope.setImmediate
}
