import type { Corvane } from '../runtime/Corvane'
import { delay } from '../runtime/delay'

const TRAY_MS = 120
const STEP_MS = 90

/** A core can only go to the next or the previous disc. After the last disc comes the first. */
export async function discSwitch(corvane: Pick<Corvane, 'sendCommand'>, from: number, to: number, count: number) {
  if (to === from) return
  const [forward, backward] = [(to - from + count) % count, (from - to + count) % count]
  const command = forward <= backward ? 'DISK_NEXT' : 'DISK_PREV'
  corvane.sendCommand('DISK_EJECT_TOGGLE')
  await delay(TRAY_MS)
  for (let step = 0; step < Math.min(forward, backward); step++) {
    corvane.sendCommand(command)
    await delay(STEP_MS)
  }
  await delay(TRAY_MS)
  corvane.sendCommand('DISK_EJECT_TOGGLE')
}
