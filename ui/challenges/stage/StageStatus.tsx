import { Pause } from 'lucide-react'
import type { InputDevice } from '../../input/InputBus'
import { LifeHearts } from './LifeHearts'

interface StageStatusProps {
  remainingSeconds: number
  isTimeShort: boolean
  lives: number
  maxLives: number
  score: number
  inputSource: InputDevice
  /** Without it there is nothing to pause. */
  onPause?: () => void
}

/** Time, lives and points beside the game. */
export function StageStatus({
  remainingSeconds,
  isTimeShort,
  lives,
  maxLives,
  score,
  inputSource,
  onPause,
}: StageStatusProps) {
  return (
    <aside aria-label="Run" className="stage-side stage-status">
      <h2 className="stage-label">Time</h2>
      {/* A new key in each of the last seconds restarts the animation of the beat. */}
      <p key={isTimeShort ? remainingSeconds : ''} className="stage-time" data-short={isTimeShort || undefined}>
        {remainingSeconds}
      </p>
      <h2 className="stage-label">Life</h2>
      <LifeHearts lives={lives} maxLives={maxLives} />
      <h2 className="stage-label">Score</h2>
      <p key={`score ${score}`} className="stage-score">
        {score}
      </p>
      {onPause && (
        <button type="button" tabIndex={-1} className="stage-pause-button" onClick={onPause}>
          <Pause aria-hidden="true" />
          Pause
          <kbd>{inputSource === 'gamepad' ? 'Select' : 'Esc'}</kbd>
        </button>
      )}
    </aside>
  )
}
