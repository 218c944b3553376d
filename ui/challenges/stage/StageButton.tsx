import type { ReactNode } from 'react'
import type { InputDevice } from '../../input/InputBus'
import { ChallengeKeyHint } from './ChallengeKeyHint'

interface StageButtonProps {
  action: 'confirm' | 'back' | 'alt'
  inputSource: InputDevice
  disabled?: boolean
  onClick: () => void
  children: ReactNode
}

/** A button of a card, with the key that does the same. It takes no focus, which the game needs for its keys. */
export const StageButton = ({ action, inputSource, disabled, onClick, children }: StageButtonProps) => (
  <button
    type="button"
    tabIndex={-1}
    className="stage-button"
    data-primary={action === 'confirm' || undefined}
    disabled={disabled}
    onClick={onClick}
  >
    <ChallengeKeyHint action={action} inputSource={inputSource} primary={action === 'confirm'} />
    {children}
  </button>
)
