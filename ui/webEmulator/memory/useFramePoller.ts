import { useEffect, useEffectEvent, useRef } from 'react'

interface FramePollerOptions {
  polling: boolean
  /** The minimum time between two ticks. */
  intervalMs: number
  onTick: () => void
  /** When false, `readNow` does nothing either. */
  enabled?: boolean
}

/** Calls `onTick` in animation frames, at most once in each. */
export function useFramePoller({ polling, intervalMs, onTick, enabled = true }: FramePollerOptions) {
  const onFrameTick = useEffectEvent(onTick)
  const tickedAt = useRef(0)

  useEffect(() => {
    if (!polling || !enabled) return
    let frameId = requestAnimationFrame(function onFrame() {
      // The next frame is requested before the tick, so that an error in the tick does not end the polling.
      frameId = requestAnimationFrame(onFrame)
      const now = performance.now()
      if (now - tickedAt.current < intervalMs) return
      tickedAt.current = now
      onFrameTick()
    })
    return () => cancelAnimationFrame(frameId)
  }, [polling, enabled, intervalMs])

  return { readNow: () => enabled && onTick() }
}
