import type { Corvane } from '../runtime/Corvane'

/** A core may look for gamepads only some moments after its start. */
const ANNOUNCE_MS = [0, 200, 600]

/** Has the core know the gamepads that were there before it, and follow those that come and go. Returns its end. */
export function padsAnnounce(corvane: Corvane): () => void {
  const announce = (gamepad: Gamepad, type = 'gamepadconnected') => {
    try {
      const { emscripten_sample_gamepad_data: sample } = corvane.getEmscriptenModule() as unknown as Record<
        string,
        unknown
      >
      if (typeof sample === 'function') sample()
    } catch {} // The core looks for itself, then.
    window.dispatchEvent(new GamepadEvent(type, { gamepad }))
  }
  const timers = ANNOUNCE_MS.map((ms) =>
    setTimeout(() => {
      for (const gamepad of navigator.getGamepads?.() ?? []) if (gamepad?.connected) announce(gamepad)
    }, ms),
  )
  const onChange = (event: GamepadEvent) => {
    // Our own are heard here, too.
    if (event.isTrusted) requestAnimationFrame(() => announce(event.gamepad, event.type))
  }
  window.addEventListener('gamepadconnected', onChange)
  window.addEventListener('gamepaddisconnected', onChange)
  return () => {
    for (const timer of timers) clearTimeout(timer)
    window.removeEventListener('gamepadconnected', onChange)
    window.removeEventListener('gamepaddisconnected', onChange)
  }
}
