import { type CSSProperties, useEffect, useState } from 'react'
import type { InputDevice } from '../../input/InputBus'
import { CHALLENGE_COUNTDOWN_MS } from '../session/ChallengeSession'
import { ChallengeKeyHint } from './ChallengeKeyHint'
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
}: ChallengeIntroCardProps) {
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
          <div className="stage-pill" data-kind={awaitingStart ? 'start' : ready ? 'countdown' : undefined}>
            {awaitingStart && (
              <>
                <ChallengeKeyHint action="confirm" inputSource={inputSource} primary />
                Start challenge
              </>
            )}
            {ready && (
              <>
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
                Starting
              </>
            )}
          </div>
        </div>
      </div>
    </section>
  )
}

const COLUMNS = 16
const TILE_COUNT = COLUMNS * 10
/** The last tile starts after 318 ms and takes 280 ms. */
const ENTRANCE_MS = 600

/** Tiles that cover the game while it is prepared, and uncover it when it is ready. */
function IntroMosaic({ reveal }: { reveal: boolean }) {
  const [tiles] = useState(tilesCreate)
  const [isComplete, setIsComplete] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsComplete(true), ENTRANCE_MS)
    return () => clearTimeout(timer)
  }, [])
  return (
    <div className="stage-mosaic" data-revealed={(isComplete && reveal) || undefined} aria-hidden="true">
      {tiles.map((style, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a tile is its place in the mosaic.
        <i key={at} data-color={(at + Math.floor(at / COLUMNS)) % 5} style={style} />
      ))}
    </div>
  )
}

function tilesCreate(): CSSProperties[] {
  const comes = orderRandom()
  const goes = orderRandom()
  return comes.map(
    (order, at) => ({ '--comes': order, '--goes': goes[at], '--turn': 140 * Math.random() - 70 }) as object,
  )
}

/** Each tile's place in a random order. */
function orderRandom(): number[] {
  const order = Array.from({ length: TILE_COUNT }, (_, at) => at)
  for (let last = TILE_COUNT - 1; last > 0; last--) {
    const at = Math.floor(Math.random() * (last + 1))
    ;[order[last], order[at]] = [order[at]!, order[last]!]
  }
  return order
}
