/*
 * Draws the card that covers the game before a run: the task, the time, the lives and, below them,
 * either a start button or a countdown. It keeps no state; the caller tells through
 * `awaitingStart`, `ready` and `reveal` which phase it is, and with the first two unset the place
 * below stays empty. The ring only shows the countdown and reports nothing when it has run out.
 */
import './introCard.css'
import type { InputDevice } from '../../input/InputBus'
import { CHALLENGE_COUNTDOWN_MS } from '../session/ChallengeSession'
import { ChallengeKeyHint } from './ChallengeKeyHint'
import { IntroMosaic } from './IntroMosaic'
import { LifeHearts } from './LifeHearts'

interface ChallengeIntroCardProps {
  title: string
  description: string
  timeSeconds: number
  lives: number
  maxLives: number
  inputSource: InputDevice
  /** The challenge waits for the player. */
  awaitingStart: boolean
  /** The countdown runs. */
  ready: boolean
  /** The game's picture may be seen behind the text. */
  reveal: boolean
  /**
   * Called by a click alone. The button is kept out of the tab order, so keys and gamepad have to
   * start the challenge through the caller.
   */
  onStart: () => void
}

/** Tells what is to be done, before each run. */
export function ChallengeIntroCard({
  title,
  description,
  timeSeconds,
  lives,
  maxLives,
  inputSource,
  awaitingStart,
  ready,
  reveal,
  onStart,
}: ChallengeIntroCardProps) {
  // Without a title the description becomes the heading. The second line appears only if both are
  // there and differ, so the same words never stand twice.
  return (
    <section className="stage-cover stage-intro">
      <IntroMosaic reveal={reveal} />
      <div className="stage-intro-band">
        <div className="stage-intro-text">
          <h2 className="stage-intro-title">{title || description}</h2>
          {title && description && title !== description && <p className="stage-intro-task">{description}</p>}
          <div className="stage-intro-facts">
            <span>
              Time <b>{timeSeconds}s</b>
            </span>
            <span>
              Life <LifeHearts lives={lives} maxLives={maxLives} />
            </span>
          </div>
          <div className="stage-intro-go">
            {awaitingStart && (
              <button type="button" tabIndex={-1} className="stage-pill" data-kind="start" onClick={onStart}>
                <ChallengeKeyHint action="confirm" inputSource={inputSource} primary />
                Start challenge
              </button>
            )}
            {ready && (
              <p className="stage-pill">
                <CountdownRing />
                Starting
              </p>
            )}
          </div>
        </div>
      </div>
    </section>
  )
}

/**
 * With `pathLength` 1 the stylesheet can measure the stroke in parts of the whole circle, whatever
 * its radius. The ring exists only while `ready` holds, so its animation starts afresh whenever
 * the countdown comes up again.
 */
const CountdownRing = () => (
  <svg viewBox="0 0 44 44" className="stage-ring" aria-hidden="true">
    <circle cx="22" cy="22" r="18" />
    <circle
      cx="22"
      cy="22"
      r="18"
      pathLength="1"
      className="stage-ring-time"
      style={{ animationDuration: `${CHALLENGE_COUNTDOWN_MS}ms` }}
    />
  </svg>
)
