/*
 * Draws the pause menu from what the caller hands over and reports back which option is pointed at
 * or clicked. The focus lives with the caller, so keys, gamepad and pointer move the same mark.
 * Nothing here listens to keys: the buttons are out of the tab order, and the hints at the bottom
 * only name what the caller does with them.
 */
import './pauseMenu.css'
import { LogOut, type LucideIcon, Play, RotateCcw } from 'lucide-react'
import type { InputDevice } from '../../input/InputBus'
import { ArcadeWord } from './ArcadeWord'
import { ChallengeKeyHint } from './ChallengeKeyHint'
import { LifeHearts } from './LifeHearts'

export type PauseOption = 'resume' | 'restart' | 'exit'

interface ChallengePauseMenuProps {
  /**
   * Shown in this order. The caller leaves out "restart" when there is no run to give up.
   */
  options: readonly PauseOption[]
  focused: PauseOption
  lives: number
  maxLives: number
  inputSource: InputDevice
  onFocus: (option: PauseOption) => void
  onChoose: (option: PauseOption) => void
}

/**
 * The texts of each option. That of "restart" gives way to a warning when the last life is at
 * stake.
 */
const OPTIONS: Readonly<Record<PauseOption, { icon: LucideIcon; label: string; detail: string }>> = {
  resume: { icon: Play, label: 'Resume', detail: 'Pick up where you left off.' },
  restart: {
    icon: RotateCcw,
    label: 'Restart challenge',
    detail: 'Start this challenge over from the beginning.',
  },
  exit: { icon: LogOut, label: 'Exit challenge', detail: 'Current challenge-set progress will be lost.' },
}

export function ChallengePauseMenu({
  options,
  focused,
  lives,
  maxLives,
  inputSource,
  onFocus,
  onChoose,
}: ChallengePauseMenuProps) {
  // `onPointerMove` takes the focus only when the pointer really moves, so a menu that opens under
  // a resting pointer keeps the option chosen by keys.
  return (
    <section className="stage-cover stage-pause" role="dialog" aria-modal="true" aria-label="Paused">
      <h2 className="stage-pause-title">
        <ArcadeWord tone="white">PAUSED</ArcadeWord>
      </h2>
      <LifeHearts lives={lives} maxLives={maxLives} />
      <div className="stage-pause-options">
        {options.map((option) => {
          const { icon: Icon, label, detail } = OPTIONS[option]
          // A restart costs one life: with 2 lives the usual text stands, with 1 the warning that
          // the run ends.
          const isLastLife = option === 'restart' && lives <= 1
          return (
            <button
              key={option}
              type="button"
              tabIndex={-1}
              className="stage-pause-option"
              data-option={option}
              data-focused={option === focused || undefined}
              aria-current={option === focused || undefined}
              onPointerMove={() => onFocus(option)}
              onClick={() => onChoose(option)}
            >
              <Icon aria-hidden="true" />
              <span>
                <span className="stage-pause-label">
                  {label}
                  {option === 'restart' && (
                    <span className="stage-pause-cost">
                      -1 <LifeHearts lives={1} maxLives={1} />
                    </span>
                  )}
                </span>
                <span className="stage-pause-detail" data-danger={isLastLife || undefined}>
                  {isLastLife ? 'This is your last life. Restarting ends the run.' : detail}
                </span>
              </span>
            </button>
          )
        })}
      </div>
      <p className="stage-pause-hints">
        <ChallengeKeyHint action="confirm" inputSource={inputSource} primary /> Select
        <ChallengeKeyHint action="back" inputSource={inputSource} /> Resume
      </p>
    </section>
  )
}
