import { useEffect, useEffectEvent, useRef } from 'react'

interface FramePollerOptions {
  polling: boolean
  /** The shortest time between two ticks. */
  intervalMs: number
  onTick: () => void
  /** While false, `readNow` does nothing either. */
  enabled?: boolean
}

/** Ticks with the pictures of the page, never more often than they are drawn. */
export function useFramePoller({ polling, intervalMs, onTick, enabled = true }: FramePollerOptions) {
  const onFrameTick = useEffectEvent(onTick)
  const tickedAt = useRef(0)

  useEffect(() => {
    if (!polling || !enabled) return
    let frameId = requestAnimationFrame(function onFrame() {
      // Asked for before the tick: one that fails must not end the polling.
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
