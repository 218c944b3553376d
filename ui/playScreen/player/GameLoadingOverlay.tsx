/*
 * Covers the player while a game loads, with a progress bar and a way to leave. The exit hint and
 * the `back` action both call `onExit`.
 */
import { GamepadButton } from '../../input/inputConfig'
import { ActionHint } from '../../kit/hints/ActionHint'
import { ProgressBar } from '../../kit/ProgressBar'
import { usePanelInput } from '../../webEmulator/panels/usePanelInput'

interface GameLoadingOverlayProps {
  /** In percent; null while it is unknown. */
  progress: number | null
  /**
   * Null or an empty text shows the standard label.
   */
  label: string | null
  onExit(): unknown
}

/** The bar's width while the progress is unknown. */
const PROGRESS_UNKNOWN = 35

export function GameLoadingOverlay({ progress, label, onExit }: GameLoadingOverlayProps) {
  // Rounded and then limited to 0 to 100, so 99.6 and 104 both show 100%. Null stays null and is
  // not turned into 0: the bar then stands at its fixed width and no number is shown beside it.
  const percent = progress === null ? null : Math.min(100, Math.max(0, Math.round(progress)))
  usePanelInput({ back: onExit })
  return (
    <div className="player-cover" role="status">
      <div className="player-loading">
        <ProgressBar
          size="sm"
          value={percent ?? PROGRESS_UNKNOWN}
          trackClassName="bg-elevated"
          labelRow={{
            left: label || 'Loading game...',
            right: percent === null ? undefined : `${percent}%`,
            leftClassName: 'text-bright text-base font-medium',
            rightClassName: 'text-steel text-base',
          }}
          labelRowClassName="mb-3"
        />
      </div>
      <div className="player-cover-hints">
        <ActionHint buttons={[GamepadButton.B]} keyboardLabel="Esc" label="Exit" onClick={onExit} />
      </div>
    </div>
  )
}
