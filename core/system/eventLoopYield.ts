import { setImmediate as immediate } from 'node:timers/promises'

/**
 * Lets everything that has arrived meanwhile be answered before work goes on that holds the core for a while. The first
 * immediate still belongs to the running turn: only before the second has the loop looked for new calls.
 */
export async function eventLoopYield() {
  await immediate()
  await immediate()
}
