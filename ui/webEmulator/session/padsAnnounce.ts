import type { Corvane } from '../runtime/Corvane'

/** Cores look for gamepads at different times after their start, so each gamepad is announced several times. */
const ANNOUNCE_MS = [0, 200, 600]

/** Announces connected gamepads to the core, and passes on later connections. Returns a function that ends it. */
export function padsAnnounce(corvane: Corvane): () => void {
  const announce = (gamepad: Gamepad, type = 'gamepadconnected') => {
    try {
      const { emscripten_sample_gamepad_data: sample } = corvane.getEmscriptenModule() as unknown as Record<
        string,
        unknown
      >
      if (typeof sample === 'function') sample()
    } catch {} // The core samples the gamepads by itself then.
    window.dispatchEvent(new GamepadEvent(type, { gamepad }))
  }
  const timers = ANNOUNCE_MS.map((ms) =>
    setTimeout(() => {
      for (const gamepad of navigator.getGamepads?.() ?? []) if (gamepad?.connected) announce(gamepad)
    }, ms),
  )
  const onChange = (event: GamepadEvent) => {
    // Only the browser's own events are passed on: this listener also hears the ones dispatched here.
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
