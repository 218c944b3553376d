/*
 * Shows the row of buttons at the foot of the game and handles controller, keyboard and mouse
 * input while it is open. It opens no panel itself: a button hands its option's id to `onOpen`,
 * and the parent swaps the bar for that panel. While a challenge is being authored, the save state
 * controls give way to those of the author, and in RetroAchievements hardcore mode the save hints
 * disappear. Quick saves run through the same chord hook that `PlayerControls` uses when no panel
 * is open.
 */
import { LogOut, type LucideIcon, PencilRuler } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { useChallengeAuthor } from '../../challengeAuthor/useChallengeAuthor'
import { focusPress } from '../../input/focusSteering'
import { GamepadButton } from '../../input/inputConfig'
import { useTopLayer } from '../../input/useTopLayer'
import { ActionHint } from '../../kit/hints/ActionHint'
import { Spinner } from '../../kit/Spinner'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { focusLossPrevent } from '../../webEmulator/panels/focusLossPrevent'
import { itemStep } from '../../webEmulator/panels/panelItems'
import { usePanelInput } from '../../webEmulator/panels/usePanelInput'
import { usePlayerSession } from '../../webEmulator/panels/usePlayerSession'
import { usePlayerOptions } from './playerOptions'
import { AuthorHint, StateHints } from './StateHints'
import { useQuickSaveChord } from './useQuickSaveChord'

interface GameOptionsBarProps {
  onClose(): void
  /** Opens the panel of a row in `playerOptions`. */
  onOpen(optionId: string): void
}

/** The menu at the foot of the running game. */
export function GameOptionsBar({ onClose, onOpen }: GameOptionsBarProps) {
  const { userFile, retroAchievementsHardcore, gameStateSaveManual, emulatorExit } = usePlayerSession()
  const author = useChallengeAuthor()
  // Gives the focus to the challenge author and closes the bar. The button, the hint and the
  // `statesOpen` action share it, so that all three leave the same state behind.
  const authorOpen = () => {
    author.focusSet(true)
    onClose()
  }
  const barRef = useRef<HTMLDivElement>(null)
  // Switched off in hardcore mode, and during authoring, when `statesOpen` belongs to the author.
  const quickSave = useQuickSaveChord({
    systemCode: userFile?.systemCode,
    enabled: !retroAchievementsHardcore && !author.active,
    onSave: gameStateSaveManual,
    onOpenStates: () => onOpen('states'),
  })
  useTopLayer([barRef], true, onClose)
  // A layout effect runs before the browser paints, so the bar isn't first seen without its
  // starting item. The empty list limits this to the opening; later renders must not move the
  // player's selection.
  useLayoutEffect(() => itemStep(barRef.current, 0), [])
  usePanelInput({
    moveLeft: () => itemStep(barRef.current, -1),
    moveRight: () => itemStep(barRef.current, 1),
    confirm: focusPress,
    // The author comes first, as in the input handler of `PlayerControls`, so that the button
    // means the same with the bar open or closed.
    statesOpen: (device) => {
      if (author.active) authorOpen()
      else quickSave.handleQuickSaveAction('statesOpen', device)
    },
    // The same action that opens the bar also closes it.
    pageNext: (device) => quickSave.handleQuickSaveAction('pageNext', device),
    audioPlayerToggle: onClose,
  })
  return (
    <section aria-label="Options" className="player-bar-shade">
      <div ref={barRef} role="toolbar" aria-label="Game options" className="player-bar" onMouseDown={focusLossPrevent}>
        <div className="player-bar-buttons">
          {author.active && <ControlButton label="Challenge" icon={PencilRuler} onClick={authorOpen} />}
          {usePlayerOptions().map(({ id, label, icon, isActive }) => (
            <ControlButton key={id} label={label} icon={icon} isActive={isActive} onClick={() => onOpen(id)} />
          ))}
          <ControlButton label="Exit" icon={LogOut} onClick={emulatorExit} />
        </div>
        <div className="player-bar-hints">
          {author.active && <AuthorHint onClick={authorOpen} />}
          {!author.active && !retroAchievementsHardcore && (
            <StateHints
              saveButtons={quickSave.saveButtons}
              onOpenStates={() => onOpen('states')}
              onSaveState={gameStateSaveManual}
            />
          )}
          <ActionHint buttons={[GamepadButton.R3]} keyboardLabel="P" label="Toggle Bar" onClick={onClose} />
        </div>
      </div>
    </section>
  )
}

interface ControlButtonProps {
  label: string
  icon: LucideIcon
  /**
   * When false or left out, `data-active` becomes undefined and React omits the attribute, so a
   * style that tests for its presence doesn't match.
   */
  isActive?: boolean
  onClick(): unknown
}

/**
 * `icon` is renamed to `Icon` because JSX takes a lower-case tag for an HTML element.
 */
function ControlButton({ label, icon: Icon, isActive, onClick }: ControlButtonProps) {
  // The click handler is wrapped in an async function, so one that returns nothing and one that
  // returns a promise are run alike, and an error thrown at once becomes a rejection. The spinner
  // replaces the visible label meanwhile, but `aria-label` keeps the button's name.
  const [isBusy, run] = useBusyAction()
  return (
    <button
      type="button"
      data-item
      className="player-control"
      data-active={isActive || undefined}
      aria-label={label}
      aria-busy={isBusy || undefined}
      onClick={() => run(async () => onClick())}
    >
      {isBusy ? (
        <Spinner size={22} />
      ) : (
        <>
          <Icon size={22} strokeWidth={1.75} aria-hidden />
          {label}
        </>
      )}
    </button>
  )
}
