import { useEffect } from 'react'
import './splash.css'

const VOLUME = 0.5

/** The three-second animation at the start of the TV mode. The store removes it at its end. */
export function BigPictureSplash() {
  useEffect(() => {
    const sound = new Audio('/sounds/splash.wav')
    sound.volume = VOLUME
    // Without its sound, the splash is only silent.
    sound.play()?.catch((error) => console.warn('[BigPicture] No splash sound:', error))
  }, [])
  return (
    <div className="bp-splash">
      <span className="bp-splash-glow" aria-hidden />
      <img className="bp-splash-logo" src="/images/logo.png" alt="Vantor" draggable={false} />
      <span className="bp-splash-text">BIG PICTURE</span>
    </div>
  )
}
