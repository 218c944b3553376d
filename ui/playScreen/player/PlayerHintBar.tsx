import { LogOut } from 'lucide-react'
import { buttonFocusKeep } from '../../input/buttonFocusKeep'
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import { AuthorHint, StateHints } from './StateHints'

interface PlayerHintBarProps {
  showStates: boolean
  /** While challenges are made, their controls take the place of the save states. */
  onAuthorOpen: (() => void) | undefined
  saveButtons: number[]
  onOpenStates(): void
  onSaveState(): unknown
  onToggleBar(): void
  onExit(): unknown
}

/** Hints over the running game for a few seconds: save states, options bar, exit. */
export function PlayerHintBar({ showStates, onAuthorOpen, onToggleBar, onExit, ...states }: PlayerHintBarProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: nothing happens here, the game only keeps the keys.
    <div className="player-hint-bar" onMouseDown={buttonFocusKeep}>
      {onAuthorOpen ? <AuthorHint onClick={onAuthorOpen} /> : showStates && <StateHints {...states} />}
      <ActionHint buttons={[GamepadButton.R3]} keyboardLabel="P" label="Toggle Bar" onClick={onToggleBar} />
      {/* With the focus here, the game would get no keys. */}
      <button type="button" tabIndex={-1} aria-label="Exit game" className="player-exit" onClick={() => void onExit()}>
        <LogOut size={15} aria-hidden /> Exit
      </button>
    </div>
  )
}
