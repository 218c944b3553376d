import { setImmediate as immediate } from 'node:timers/promises'

/**
 * Lets the event loop handle waiting input before a long computation goes on. Two `setImmediate` are needed: the first
 * one may still run before the loop has polled for input.
 */
export async function eventLoopYield() {
  await immediate()
  await immediate()
}
