/*
 * Follows the target minute with animation frames. The ref holds the exact position between frames
 * and across targets, while the state merely triggers the redraw. Each new target cancels the old
 * loop and starts from wherever the last one got to.
 */
import { useEffect, useRef, useState } from 'react'
import { minuteDistance, minuteWrap } from './cv2Clock'

const CLOSE_ENOUGH = 0.0005
const GLIDE_MAX = 8
const GLIDE_SECONDS = 0.55
const MINUTES_PER_SECOND = 1.2

/** The minute to draw: it glides to the next one, so that sun and moon do not jump. Larger steps are taken at once. */
export function useSmoothedClockMinutes(target: number): number {
  const [drawn, setDrawn] = useState(target)
  // The frame callback reads this ref, as the `drawn` it closed over would be out of date.
  const drawnNow = useRef(target)
  useEffect(() => {
    let frameId = 0
    let before = performance.now()
    const onFrame = () => {
      const now = performance.now()
      // A long pause between frames counts as 50 ms at most, so the glide resumes without a leap.
      const seconds = Math.min(0.05, (now - before) / 1000)
      before = now
      const distance = minuteDistance(drawnNow.current, target)
      const isClose = Math.abs(distance) < CLOSE_ENOUGH
      // A target with a fraction is taken at once, without a glide.
      const isWhole = Math.abs(target - Math.round(target)) < 0.0001
      const isGliding = !isClose && isWhole && Math.abs(distance) <= GLIDE_MAX
      // The speed falls with the distance, but not below 1.2 minutes per second; otherwise the
      // last stretch would drag on.
      const step = Math.max(Math.abs(distance) / GLIDE_SECONDS, MINUTES_PER_SECOND) * seconds
      drawnNow.current = isGliding
        ? minuteWrap(drawnNow.current + Math.sign(distance) * Math.min(Math.abs(distance), step))
        : target
      setDrawn(drawnNow.current)
      if (isGliding) frameId = requestAnimationFrame(onFrame)
    }
    if (drawnNow.current !== target) frameId = requestAnimationFrame(onFrame)
    return () => cancelAnimationFrame(frameId)
  }, [target])
  return drawn
}
