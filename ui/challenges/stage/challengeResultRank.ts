/** From the least to the best. */
const CHALLENGE_RESULT_RANK_NAMES = {
  CREDIT_SURFER: 'Credit Surfer',
  STAGE_SCRAPPER: 'Stage Scrapper',
  SPEED_SHINOBI: 'Speed Runner',
  FLAWLESS_RUN: 'Flawless Run',
  RAINBOW_RUNNER: 'Rainbow Runner',
  GRAND_VANTOR: 'Grand Vantor',
} as const

type ChallengeResultRank = keyof typeof CHALLENGE_RESULT_RANK_NAMES

/**
 * `newBest` matters only together with `isRainbow`; otherwise it changes nothing.
 */
interface StageResult {
  stars: number
  isRainbow: boolean
  lives: number
  maxLives: number
  newBest: boolean
  elapsedFrames: number
  threeStarThresholdFrames: number
}

/** What the player may call himself after a stage. */
export function challengeResultRankGet(result: StageResult): { rank: ChallengeResultRank; name: string } {
  const rank = rankFind(result)
  return { rank, name: CHALLENGE_RESULT_RANK_NAMES[rank] }
}

/**
 * The first rule that fits wins, so the order is the ranking. A rainbow run with one star is still
 * a rainbow rank.
 */
function rankFind({
  stars,
  isRainbow,
  lives,
  maxLives,
  newBest,
  elapsedFrames,
  threeStarThresholdFrames,
}: StageResult) {
  if (isRainbow) return newBest ? 'GRAND_VANTOR' : 'RAINBOW_RUNNER'
  if (stars >= 3 && lives >= maxLives) return 'FLAWLESS_RUN'
  // Reached with three stars only after a life was lost. At a threshold of 100, frame 100 passes
  // and 101 falls through to `STAGE_SCRAPPER`.
  if (stars >= 3 && elapsedFrames <= threeStarThresholdFrames) return 'SPEED_SHINOBI'
  return stars >= 2 ? 'STAGE_SCRAPPER' : 'CREDIT_SURFER'
}
