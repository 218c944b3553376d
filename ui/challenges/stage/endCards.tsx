/*
 * The two cards that end a stage without results: one for a lost run, one for a challenge that
 * cannot be played. Both hold no state and only hand clicks to the callbacks they are given. Their
 * `role="alert"` lets screen readers announce them when they appear.
 */
import './endCards.css'
import type { InputDevice } from '../../input/InputBus'
import { ArcadeWord } from './ArcadeWord'
import { StageButton } from './StageButton'

interface EndCardProps {
  inputSource: InputDevice
  onExit: () => void
}

/**
 * Confirm restarts and back exits, matching what `stageCommand.ts` gives for `gameOver`.
 */
export const GameOverCard = ({ inputSource, onExit, onRestart }: EndCardProps & { onRestart: () => void }) => (
  <section className="stage-cover stage-game-over" role="alert">
    <p className="stage-kicker">Challenge failed</p>
    <h2 className="stage-game-over-title">
      <ArcadeWord tone="red">GAME OVER</ArcadeWord>
    </h2>
    <p className="stage-text">All lives are gone.</p>
    <div className="stage-buttons">
      <StageButton action="confirm" inputSource={inputSource} onClick={onRestart}>
        Restart stage
      </StageButton>
      <StageButton action="back" inputSource={inputSource} onClick={onExit}>
        Exit
      </StageButton>
    </div>
  </section>
)

/**
 * Exit is the only way on, so it takes the confirm action here. A null `error` leaves the
 * paragraph empty.
 */
export const StageErrorCard = ({ inputSource, onExit, error }: EndCardProps & { error: string | null }) => (
  <section className="stage-cover stage-error" role="alert">
    <h2 className="stage-error-title">Challenge unavailable</h2>
    <p className="stage-text">{error}</p>
    <div className="stage-buttons">
      <StageButton action="confirm" inputSource={inputSource} onClick={onExit}>
        Back to challenges
      </StageButton>
    </div>
  </section>
)
