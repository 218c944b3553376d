/*
 * Keeps a time of day in minutes, set by a slider or presets or moved on by an animation loop, and
 * reports each change as hour and minute. One effect reports when the time changes, the other runs
 * the loop while the speed is not 0. Both ways of setting the time share one state, so a preset
 * chosen while the clock runs simply becomes its new starting point.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { RangeSlider } from '../../kit/ComponentKit'
import { minuteWrap } from '../castlevania2/cv2Clock'
import { ChoiceRow } from './ChoiceRow'
import { presets } from './smartBezelPreviews'

/** In minutes of the game for each second. */
const SPEEDS = presets(['Paused', 0], ['Slow', 4], ['Fast', 40])
const TIMES = presets(['Pre-dawn', 330], ['Midday', 676], ['Dusk', 1060], ['Night', 1409])
const TIME_INITIAL = 1409

interface ClockControlProps {
  /** Also told the initial time. */
  onReport: (time: { hour: number; minute: number }) => void
}

/** The time of day in the game, which can also run by itself. */
export function ClockControl({ onReport }: ClockControlProps) {
  const [time, setTime] = useState(TIME_INITIAL)
  const [speed, setSpeed] = useState(0)
  // 1409 gives 23 and 29. While the clock runs the minute has a fraction, which is cut for display
  // but not in the report.
  const [hour, minute] = [Math.floor(time / 60), time % 60]
  const report = useEffectEvent(onReport)
  useEffect(() => report({ hour: Math.floor(time / 60), minute: time % 60 }), [time])
  useEffect(() => {
    if (speed === 0) return
    let before = performance.now()
    let frameId = requestAnimationFrame(function onFrame(now) {
      // Measured from real time, so the speed does not depend on the frame rate: at 40, a frame of
      // 50 ms adds 2 minutes. The first frame's timestamp can lie before `before`, hence the floor
      // of 0.
      const seconds = Math.max(0, now - before) / 1000
      before = now
      setTime((current) => minuteWrap(current + seconds * speed))
      frameId = requestAnimationFrame(onFrame)
    })
    // Each frame stores the id of the next, so this cancels the one still pending when the speed
    // changes or the control goes away.
    return () => cancelAnimationFrame(frameId)
  }, [speed])
  return (
    <section className="flex flex-col gap-3">
      <header className="flex items-baseline justify-between">
        <h3 className="font-semibold text-bright text-sm">Time</h3>
        <output className="font-mono text-compact">
          {[hour, minute].map((part) => String(Math.floor(part)).padStart(2, '0')).join(':')}
        </output>
      </header>
      <RangeSlider ariaLabel="Time of day" min={0} max={1439} step={1} value={Math.floor(time)} onChange={setTime} />
      <ChoiceRow choices={SPEEDS} value={speed} onChange={setSpeed} />
      <ChoiceRow choices={TIMES} value={Math.floor(time)} onChange={setTime} />
    </section>
  )
}
