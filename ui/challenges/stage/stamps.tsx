/*
 * Makes the two short stamps, a word over a burst of sparks, from one template.
 */
import './stamps.css'
import { ArcadeWord } from './ArcadeWord'
import { StageParticles } from './StageParticles'

/**
 * The last of the 16 sparks starts 15 × 7 = 105 ms after the first.
 */
const BURST = { count: 16, reach: { x: 190, y: 90 }, scale: [0.7, 1.5], durationMs: 320, staggerMs: 7 } as const

/**
 * Called once per stamp at module level, which keeps each component's identity the same between
 * renders.
 */
const stampCreate = (word: string, tone: 'green' | 'red') => () => (
  <div className="stage-cover stage-stamp" data-tone={tone} role="status">
    <StageParticles {...BURST} scale={[...BURST.scale]} />
    <span className="stage-stamp-word">
      <ArcadeWord tone={tone}>{word}</ArcadeWord>
    </span>
  </div>
)

export const ChallengeClearedStamp = stampCreate('OK', 'green')
export const ChallengeMissStamp = stampCreate('MISS!', 'red')
