import type { ChallengeStage } from '../../../common/records'

/**
 * Where a run stands. After "miss" the same challenge is prepared again and begins by itself ("retrying", "countdown").
 * "stageCleared" lasts until the service has answered to the stage's result.
 */
export type ChallengeSessionState =
  | 'loading'
  | 'intro'
  | 'ready'
  | 'countdown'
  | 'running'
  | 'challengeCleared'
  | 'miss'
  | 'retrying'
  | 'stageCleared'
  | 'results'
  | 'gameOver'
  | 'error'

export const CHALLENGE_COUNTDOWN_MS = 2000

/** One stage of a challenge set while it is played. Times are counted in frames, 60 to the second. */
export interface ChallengeSession {
  state: ChallengeSessionState
  stage: ChallengeStage | null
  challengeIndex: number
  lives: number
  maxLives: number
  /** Of the current run; at the stage's end the sum of its cleared runs. */
  elapsedFrames: number
  remainingFrames: number
  stars: number
  score: number
  isRainbow: boolean
  newBest: boolean
  /** Why the session cannot go on, or why the stage's result was not stored. */
  error: string | null
  paused: boolean
  canRestartChallenge: boolean
  startChallenge: () => void
  pause: () => void
  resume: () => void
  /** Gives up the current run, which costs a life. */
  restartChallenge: () => void
  /** Plays the whole stage again. */
  restart: () => void
}
