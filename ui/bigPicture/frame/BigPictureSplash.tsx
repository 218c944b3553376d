import { useEffect, useState } from 'react'
import './splash.css'

type Phase = 'start' | 'entering' | 'hold' | 'fade-out'

const HOLD_AT_MS = 800
const FADE_OUT_AT_MS = 2400
const VOLUME = 0.5

/** The three seconds in which the television becomes a console. The store takes it away at their end. */
export function BigPictureSplash() {
  const [phase, setPhase] = useState<Phase>('start')
  useEffect(() => {
    // The browser has to have drawn the start before anything can move away from it.
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(() => setPhase('entering'))
    })
    const timers = [
      setTimeout(() => setPhase('hold'), HOLD_AT_MS),
      setTimeout(() => setPhase('fade-out'), FADE_OUT_AT_MS),
    ]
    const sound = new Audio('/sounds/splash.wav')
    sound.volume = VOLUME
    // Without it, the splash is only silent.
    sound.play()?.catch((error) => console.warn('[BigPicture] No splash sound:', error))
    return () => {
      cancelAnimationFrame(frame)
      for (const timer of timers) clearTimeout(timer)
    }
  }, [])
  return (
    <div className="bp-splash" data-phase={phase}>
      <span className="bp-splash-glow" aria-hidden />
      <img className="bp-splash-logo" src="/images/logo.png" alt="Vantor" draggable={false} />
      <span className="bp-splash-text">BIG PICTURE</span>
    </div>
  )
}
