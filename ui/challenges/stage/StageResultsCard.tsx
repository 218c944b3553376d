/*
 * Shows the outcome of a finished stage and times its celebration. The props that are not taken
 * out by name stay together as `result`, which goes whole to `challengeResultRankGet`; the rank
 * then decides whether the rainbow parts appear. The star count sets when each star lands, and the
 * end of the last one sets when the rainbow and the petals begin. Those times reach the styles as
 * custom properties in seconds, while `PetalsLater` runs a timer of its own from the same number.
 */
import './resultsCard.css'
import { type CSSProperties, useEffect, useState } from 'react'
import { CHALLENGE_FPS } from '../../../common/challenges/challengeTime'
import type { InputDevice } from '../../input/InputBus'
import { PetalShower } from '../../kit/petals/PetalShower'
import { ArcadeWord } from './ArcadeWord'
import { challengeResultRankGet } from './challengeResultRank'
import { LifeHearts } from './LifeHearts'
import { StageButton } from './StageButton'
import { StageParticles } from './StageParticles'

interface StageResultsCardProps {
  stageIndex: number
  /**
   * The row has three places, so 0 to 3 is the range that the card can show. The number also feeds
   * the rank and the timing.
   */
  stars: number
  /**
   * A count of frames, not a time: the card divides it by `CHALLENGE_FPS` to show seconds with two
   * decimals.
   */
  elapsedFrames: number
  score: number
  lives: number
  maxLives: number
  isRainbow: boolean
  newBest: boolean
  /**
   * Not shown on the card. It is here because the rank compares `elapsedFrames` with it.
   */
  threeStarThresholdFrames: number
  /**
   * Null or empty leaves the message out. With a text, the stars, rank and buttons still stay on
   * the card.
   */
  error: string | null
  /**
   * Disables both buttons while it is true, so neither exit nor replay can be clicked until it
   * ends.
   */
  submitting: boolean
  inputSource: InputDevice
  onExit: () => void
  onReplay: () => void
}

const STAR = 'M12 2.4 14.9 8.8 21.9 9.6 16.7 14.3 18.1 21.2 12 17.7 5.9 21.2 7.3 14.3 2.1 9.6 9.1 8.8Z'
/**
 * Five triangles that meet near the middle of the star, drawn over an earned star to give it
 * facets. Their points repeat those of `STAR`, so both paths have to change together.
 */
const STAR_SHADE =
  'M12 12.8 12 2.4 14.9 8.8ZM12 12.8 21.9 9.6 16.7 14.3ZM12 12.8 18.1 21.2 12 17.7ZM12 12.8 5.9 21.2 7.3 14.3ZM12 12.8 2.1 9.6 9.1 8.8Z'
/**
 * With these numbers the stars start at 0.48, 0.76 and 1.04 seconds. Each starts before the one
 * before it has had its 0.38 seconds.
 */
const STAR_AT_S = 0.48
const STAR_EACH_S = 0.28
/**
 * Used only to work out when the last star is done. No star gets it as a style, so a change here
 * moves the rainbow but not the stars.
 */
const STAR_TAKES_S = 0.38
const RAINBOW_AFTER_S = 0.35

/** How good the stage was: stars, rank, points and time. */
export function StageResultsCard({
  stageIndex,
  error,
  submitting,
  inputSource,
  onExit,
  onReplay,
  ...result
}: StageResultsCardProps) {
  // `isRainbow` and `threeStarThresholdFrames` stay in `result` for the rank alone.
  const { stars, elapsedFrames, score, lives, maxLives, newBest } = result
  const { rank, name } = challengeResultRankGet(result)
  // The two ranks differ only by `newBest`, so a best time that arrives later changes the name
  // without changing the section's key.
  const isRainbowRank = rank === 'RAINBOW_RUNNER' || rank === 'GRAND_VANTOR'
  // Three stars end at 0.48 + 0.28 × 2 + 0.38 = 1.42 seconds, which puts the rainbow at 1.77.
  // Without stars there is nothing to wait for, and the rainbow would come at 0.35.
  const starsEndS = stars > 0 ? STAR_AT_S + STAR_EACH_S * (stars - 1) + STAR_TAKES_S : 0
  const rainbowAtS = starsEndS + RAINBOW_AFTER_S
  return (
    // Another `key` restarts the card's animations when its stars or its rank arrive after it.
    <section
      key={`${stars} ${isRainbowRank}`}
      className="stage-cover stage-results"
      data-rainbow={isRainbowRank || undefined}
      style={{ '--rainbow-at': `${rainbowAtS}s` } as CSSProperties}
    >
      {isRainbowRank && <PetalsLater delayS={rainbowAtS} />}
      <StageParticles count={28} reach={{ x: 460, y: 260 }} scale={[0.8, 1.8]} durationMs={750} staggerMs={12} />
      <header>
        <p className="stage-kicker">Stage {stageIndex + 1} complete</p>
        <h2 className="stage-results-title">
          <ArcadeWord tone="gold">STAGE CLEARED!</ArcadeWord>
        </h2>
      </header>
      <div className="stage-stars" role="img" aria-label={`${stars} of 3 stars`}>
        {[0, 1, 2].map((at) => (
          <span key={at} className="stage-star">
            <svg viewBox="0 0 24 24" aria-hidden="true">
              <path d={STAR} />
            </svg>
            {at < stars && (
              <span
                className="stage-star-earned"
                style={{ '--at': `${STAR_AT_S + STAR_EACH_S * at}s` } as CSSProperties}
              >
                <i />
                <svg viewBox="0 0 24 24" aria-hidden="true">
                  <path d={STAR} />
                  <path d={STAR_SHADE} className="stage-star-shade" />
                </svg>
              </span>
            )}
          </span>
        ))}
      </div>
      <div className="stage-rank">
        <p className="stage-rank-name">
          {name}
          {isRainbowRank && (
            <>
              <span aria-hidden="true">{name}</span>
              <span aria-hidden="true">{name}</span>
            </>
          )}
        </p>
        <p className="stage-label">Rank</p>
      </div>
      <dl className="stage-figures">
        <div>
          <dt className="stage-label">Score</dt>
          <dd>{score}</dd>
        </div>
        <div>
          <dt className="stage-label">Total time</dt>
          <dd>{(elapsedFrames / CHALLENGE_FPS).toFixed(2)}s</dd>
        </div>
        <div>
          <dt className="stage-label">Life left</dt>
          <dd>
            <LifeHearts lives={lives} maxLives={maxLives} />
          </dd>
        </div>
      </dl>
      <div className="stage-honours">
        {isRainbowRank && <span className="stage-rainbow">RAINBOW!</span>}
        {newBest && <span className="stage-best">New best time</span>}
      </div>
      {error && (
        <p className="stage-results-error" role="alert">
          <b>Your result may not have been stored.</b> {error}
        </p>
      )}
      <div className="stage-buttons">
        <StageButton action="confirm" inputSource={inputSource} disabled={submitting} onClick={onExit}>
          Exit
        </StageButton>
        <StageButton action="alt" inputSource={inputSource} disabled={submitting} onClick={onReplay}>
          Replay stage
        </StageButton>
      </div>
    </section>
  )
}

/**
 * Mounts the petals only once the delay is over. A new key on the section mounts this anew too, so
 * the wait starts again together with the stars.
 */
function PetalsLater({ delayS }: { delayS: number }) {
  const [isFalling, setIsFalling] = useState(false)
  useEffect(() => {
    // The delay comes in seconds and the timer wants milliseconds: 1.77 becomes 1770. The cleanup
    // keeps a card that is left early from setting state afterwards.
    const timer = setTimeout(() => setIsFalling(true), delayS * 1000)
    return () => clearTimeout(timer)
  }, [delayS])
  return isFalling && <PetalShower />
}
