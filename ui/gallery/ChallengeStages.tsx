/*
 * Shows the challenge stage view held in any of its moments, without a running challenge behind
 * it. A button picks a name from a table of partial sessions, the partial is laid over a complete
 * default session, and the result goes to the view as a prop. The handlers in the session do
 * nothing, so only the controls here and the focused pause option change what the view is given.
 */
import { useState } from 'react'
import type { Challenge, ChallengeStage } from '../../common/records'
import type { ChallengeSession, ChallengeSessionState } from '../challenges/session/ChallengeSession'
import type { PauseOption } from '../challenges/stage/ChallengePauseMenu'
import { ChallengeStageView } from '../challenges/stage/ChallengeStageView'
import type { InputDevice } from '../input/InputBus'
import * as Kit from '../kit/ComponentKit'
import { Group } from './Group'

const tasks = [
  ['Coin rush', 'Collect 10 coins without touching the ground'],
  ['Over the lava', 'Cross the castle bridge'],
  ['', 'Beat the guardian with half of your energy left'],
  ['A very long name for a challenge that fills its row', 'Reach the flag'],
  ['Last one standing', 'Last one standing'],
]

/**
 * The cast covers challenges that carry only four fields; satisfies checks the rest of the stage
 * against its type without widening it.
 */
const stage = {
  id: 'stage',
  index: 2,
  timeLimitFrames: 1800,
  challenges: tasks.map(
    ([title, objectiveText], at) => ({ id: String(at), title, objectiveText, timeLimitFrames: null }) as Challenge,
  ),
} satisfies ChallengeStage

const nothing = () => undefined
/**
 * A whole session that the moments change in part. The frame numbers agree with the stage: 700
 * elapsed and 1100 remaining make its limit of 1800.
 */
const usual: ChallengeSession = {
  state: 'running',
  stage,
  challengeIndex: 1,
  lives: 4,
  maxLives: 6,
  elapsedFrames: 700,
  remainingFrames: 1100,
  stars: 0,
  score: 220,
  isRainbow: false,
  newBest: false,
  error: null,
  paused: false,
  canRestartChallenge: true,
  startChallenge: nothing,
  pause: nothing,
  resume: nothing,
  restartChallenge: nothing,
  restart: nothing,
}
/**
 * Spread first in the moments that use it, so that what follows wins: 'Submitting' replaces the
 * state with 'stageCleared'. Index 4 is the last of the five tasks.
 */
const results = { state: 'results', elapsedFrames: 3217, score: 1190, challengeIndex: 4 } as const

const moments: Readonly<Record<string, Partial<ChallengeSession> & { state: ChallengeSessionState }>> = {
  Intro: { state: 'intro' },
  Ready: { state: 'ready' },
  Countdown: { state: 'countdown' },
  'Objective only': { state: 'ready', challengeIndex: 2 },
  'Long name': { state: 'ready', challengeIndex: 3, maxLives: 10 },
  Running: { state: 'running' },
  'Ten seconds left': { state: 'running', remainingFrames: 570 },
  Miss: { state: 'miss', lives: 3 },
  Cleared: { state: 'challengeCleared' },
  Paused: { state: 'running', paused: true },
  'Paused, last life': { state: 'running', paused: true, lives: 1 },
  'Game over': { state: 'gameOver', lives: 0 },
  Unavailable: { state: 'error', error: 'Challenge state download failed (404).' },
  'One star': { ...results, stars: 1, lives: 1 },
  'Result not stored': { ...results, stars: 2, lives: 2, error: 'The service is not available.' },
  Submitting: { ...results, state: 'stageCleared', stars: 3, newBest: true, lives: 6 },
  'Grand Vantor': { ...results, stars: 3, isRainbow: true, newBest: true, lives: 6 },
}

/** The challenge stage in all its moments. Choosing one plays it from the start. */
export function ChallengeStages() {
  // count serves as the view's key. It grows with each press, so choosing the same name again
  // still mounts a new view; with the name as key, a second press would change nothing.
  const [moment, setMoment] = useState({ name: 'Ready', count: 0 })
  const [inputSource, setInputSource] = useState<InputDevice>('keyboard')
  // Kept outside the view, so the focused option survives the remount.
  const [pauseOption, setPauseOption] = useState<PauseOption>('restart')
  const session = { ...usual, ...moments[moment.name] }
  return (
    <Group title="Challenge stage" className="w-full">
      <div className="flex flex-wrap gap-2">
        {Object.keys(moments).map((name) => (
          <Kit.PlainButton key={name} size="small" onClick={() => setMoment({ name, count: moment.count + 1 })}>
            {name}
          </Kit.PlainButton>
        ))}
        <Kit.PlainButton
          size="small"
          onClick={() => setInputSource(inputSource === 'gamepad' ? 'keyboard' : 'gamepad')}
        >
          Hints: {inputSource}
        </Kit.PlainButton>
      </div>
      <div className="aspect-16/10 w-full" data-demo="challenge stage">
        <ChallengeStageView
          key={moment.count}
          session={session}
          isPauseMenuShown={session.paused}
          inputSource={inputSource}
          pauseOptions={['resume', 'restart', 'exit']}
          pauseOption={pauseOption}
          onPauseOptionFocus={setPauseOption}
          onPauseOptionChoose={nothing}
          onPause={nothing}
          onExit={nothing}
        >
          <div className="h-full bg-[repeating-conic-gradient(#3b82f6_0_25%,#60a5fa_0_50%)] bg-size-[80px_80px]" />
        </ChallengeStageView>
      </div>
    </Group>
  )
}
