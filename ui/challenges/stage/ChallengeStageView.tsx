/*
 * Draws a whole stage from the session: the task, the strip of challenges, the game with its
 * overlay, the status and, on top, the results or the pause menu. It holds no state and decides
 * only by `session.state` what is visible. The game comes in as `children` and keeps its place in
 * every state, so it is not mounted anew when cards come and go. `StageOverlay` covers the states
 * in which something lies on the picture itself; the results and the pause menu lie over the whole
 * stage.
 */
import './stage.css'
import './cards.css'
import type { ReactNode } from 'react'
import { stageStarFrames } from '../../../common/challenges/stageGrade'
import type { InputDevice } from '../../input/InputBus'
import type { ChallengeSession } from '../session/ChallengeSession'
import { challengeLimitFrames } from '../session/challengeScoring'
import { isTimeShort, remainingSecondsGet } from '../session/remainingTime'
import { ChallengeIntroCard } from './ChallengeIntroCard'
import { ChallengePauseMenu, type PauseOption } from './ChallengePauseMenu'
import { ChallengeStageStrip } from './ChallengeStageStrip'
import { GameOverCard, StageErrorCard } from './endCards'
import { StageResultsCard } from './StageResultsCard'
import { StageStatus } from './StageStatus'
import { ChallengeClearedStamp, ChallengeMissStamp } from './stamps'

interface ChallengeStageViewProps {
  session: ChallengeSession
  inputSource: InputDevice
  /**
   * Not the same as `session.paused`: after the menu is closed the game stays paused until the
   * button is released.
   */
  isPauseMenuShown: boolean
  pauseOptions: readonly PauseOption[]
  /**
   * Has to be one of `pauseOptions`, or no option is marked.
   */
  pauseOption: PauseOption
  onPauseOptionFocus: (option: PauseOption) => void
  onPauseOptionChoose: (option: PauseOption) => void
  onPause: () => void
  onExit: () => void
  /** The running game. */
  children: ReactNode
}

/** A challenge stage while it is played: the game, what is asked for, and the cards and stamps that lie over it. */
export function ChallengeStageView(props: ChallengeStageViewProps) {
  const { session, inputSource, onPause, onExit, children } = props
  const { state, stage, challengeIndex, lives, maxLives, score } = session
  // Undefined until the stage has loaded; the header then shows its text of preparation.
  const challenge = stage?.challenges[challengeIndex]
  // Both states show the same results card, so it stays mounted from the win on. In "stageCleared"
  // it is told that the result is still being submitted.
  const isOver = state === 'stageCleared' || state === 'results'
  // Stage numbers are shown from 1, while the index counts from 0. Time can be short only once a
  // stage is known. After a lost game or an error the status gets no `onPause`, as there is
  // nothing left to pause.
  return (
    <div className="stage">
      <div className="stage-body">
        <header className="stage-header">
          <span className="stage-number">
            <span className="stage-label">Stage</span>
            <b>{(stage?.index ?? 0) + 1}</b>
          </span>
          <h1 className="stage-task">{challenge?.objectiveText || challenge?.title || 'Preparing challenge'}</h1>
        </header>
        <ChallengeStageStrip stage={stage} challengeIndex={challengeIndex} state={state} />
        <main className="stage-game" data-loading={state === 'loading' || undefined}>
          {children}
          <StageOverlay {...props} />
        </main>
        <StageStatus
          remainingSeconds={remainingSecondsGet(session.remainingFrames)}
          isTimeShort={stage !== null && isTimeShort(session.remainingFrames)}
          lives={lives}
          maxLives={maxLives}
          score={score}
          inputSource={inputSource}
          onPause={state === 'gameOver' || state === 'error' ? undefined : onPause}
        />
        {isOver && (
          <StageResultsCard
            stageIndex={stage?.index ?? 0}
            stars={session.stars}
            elapsedFrames={session.elapsedFrames}
            score={score}
            lives={lives}
            maxLives={maxLives}
            isRainbow={session.isRainbow}
            newBest={session.newBest}
            threeStarThresholdFrames={stage ? stageStarFrames(stage.challenges, stage.timeLimitFrames).threeStars : 0}
            error={session.error}
            submitting={state === 'stageCleared'}
            inputSource={inputSource}
            onExit={onExit}
            onReplay={session.restart}
          />
        )}
        {props.isPauseMenuShown && (
          <ChallengePauseMenu
            options={props.pauseOptions}
            focused={props.pauseOption}
            lives={lives}
            maxLives={maxLives}
            inputSource={inputSource}
            onFocus={props.onPauseOptionFocus}
            onChoose={props.onPauseOptionChoose}
          />
        )}
      </div>
    </div>
  )
}

/** What lies over the game's picture. */
function StageOverlay({ session, inputSource, onExit }: ChallengeStageViewProps) {
  const { state, stage, challengeIndex, lives, maxLives, paused } = session
  const challenge = stage?.challenges[challengeIndex]
  // The states without a case, such as a running game or the results, leave the picture free.
  switch (state) {
    // These four states share one card, which changes while it stays: "intro" and "retrying" show
    // neither button nor ring and hide the picture, "ready" shows the button and "countdown" the
    // ring. The ring goes while the game is paused.
    case 'intro':
    case 'ready':
    case 'retrying':
    case 'countdown':
      // The index as key gives each challenge a new card, so nothing of the one before carries
      // over. Without a challenge nothing is drawn. The time shown is the challenge's full limit,
      // not what remains of a run.
      return (
        challenge && (
          <ChallengeIntroCard
            key={challengeIndex}
            title={challenge.title ?? ''}
            description={challenge.objectiveText}
            timeSeconds={remainingSecondsGet(challengeLimitFrames(challenge, stage))}
            lives={lives}
            maxLives={maxLives}
            inputSource={inputSource}
            awaitingStart={state === 'ready'}
            ready={state === 'countdown' && !paused}
            reveal={state === 'ready' || state === 'countdown'}
            onStart={session.startChallenge}
          />
        )
      )
    case 'miss':
      return <ChallengeMissStamp />
    case 'challengeCleared':
      return <ChallengeClearedStamp />
    case 'gameOver':
      return <GameOverCard inputSource={inputSource} onExit={onExit} onRestart={session.restart} />
    case 'error':
      return <StageErrorCard inputSource={inputSource} onExit={onExit} error={session.error} />
    default:
      return null
  }
}
