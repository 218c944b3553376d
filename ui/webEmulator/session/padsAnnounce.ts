import type { Corvane } from '../runtime/Corvane'
import type { CorePadsGet } from '../runtime/corePads'

const LOOK_EVERY_MS = 200
/** Cores look for gamepads at different times after their start, so those that are there are announced several times. */
const FIRST_LOOKS = 4

/** Tells the core which players have a gamepad, at the start and whenever that changes. Returns a function that ends it. */
export function padsAnnounce(corvane: Corvane, padsGet: CorePadsGet): () => void {
  let told: ReturnType<CorePadsGet> = []
  let looks = 0
  const look = () => {
    const pads = padsGet()
    if (looks++ < FIRST_LOOKS) told = []
    for (let player = 0; player < Math.max(pads.length, told.length); player++) {
      const [before, now] = [told[player], pads[player]]
      if (before?.id === now?.id) continue
      if (before) corvane.getEmulator().padTell('gamepaddisconnected', before)
      if (now) corvane.getEmulator().padTell('gamepadconnected', now)
    }
    told = pads
  }
  look()
  const timer = setInterval(look, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}
