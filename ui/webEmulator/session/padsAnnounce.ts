import type { Corvane } from '../runtime/Corvane'

const LOOK_EVERY_MS = 200
/** Cores look for gamepads at different times after their start, so those that are there are announced several times. */
const ANNOUNCE_MS = [0, 200, 600]

/** Tells the core of its gamepads, at the start and whenever they change. Returns a function that ends it. */
export function padsAnnounce(corvane: Corvane): () => void {
  const emulator = corvane.getEmulator()
  let told = emulator.options.padsGet()
  let timeMs = 0
  const look = () => {
    const pads = emulator.options.padsGet()
    const isRepeated = ANNOUNCE_MS.includes(timeMs)
    for (let index = 0; index < Math.max(pads.length, told.length); index++) {
      const [before, now] = [told[index], pads[index]]
      const isOther = before?.id !== now?.id
      if (before && isOther) emulator.padTell('gamepaddisconnected', before)
      if (now && (isOther || isRepeated)) emulator.padTell('gamepadconnected', now)
    }
    told = pads
    timeMs += LOOK_EVERY_MS
  }
  look()
  const timer = setInterval(look, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}
