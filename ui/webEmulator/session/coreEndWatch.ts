// Learns that a core has ended by itself. How it shows depends on the version of Emscripten that has built the core, and
// on what the core was doing.

/** What a core throws when it crashes. A crash in one of its threads arrives as an error within the error. */
const CRASH = /\bRuntimeError\b/

/** Returns settings for the core's module. A single end can be told more than once. */
export function coreEndWatch(signal: AbortSignal, onEnd: (hasCrashed: boolean) => void) {
  const errorLook = ({ message, error }: ErrorEvent) => {
    if (CRASH.test(`${message} ${error?.message}`)) onEnd(true)
  }
  window.addEventListener('error', errorLook, { signal })
  return {
    onAbort: () => onEnd(true),
    onExit: (status: number) => onEnd(status !== 0),
    quit(status: number, reason: unknown) {
      onEnd(status !== 0)
      throw reason // Otherwise the core would run its next frame.
    },
  }
}
