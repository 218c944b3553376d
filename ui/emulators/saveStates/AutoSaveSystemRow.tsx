/*
 * Shows a checkbox and a row of interval buttons for one system's auto-save. Both write to
 * `UserFileStatesStore` at once, and the values shown are read back from that store during the
 * next render, so the row holds no copy of its own.
 */
import { Checkbox } from '../../kit/ComponentKit'
import {
  AUTO_SAVE_INTERVALS,
  autoSaveIntervalNearest,
  useUserFileStatesStore,
} from '../../state/play/UserFileStatesStore'
import type { AutoSaveSystem } from './autoSaveSystems'

/** The auto-save settings of one system: on or off, and the interval. */
export function AutoSaveSystemRow({ systemCode, systemTitle }: AutoSaveSystem) {
  // `getConfigForSystem` is no state. The subscription to the player's changes renders the row again.
  useUserFileStatesStore((state) => state.autoSaveOverridesBySystem[systemCode])
  const { getConfigForSystem, setAutoSaveSystemOverride } = useUserFileStatesStore.getState()
  // The configured interval need not be one of the offered ones. `autoSaveIntervalNearest` picks
  // the button to mark, while the stored number stays as it is until the player clicks.
  const { enabled, intervalSeconds } = getConfigForSystem(systemCode)
  return (
    <section className="kit-card flex flex-wrap items-center justify-between gap-x-6 gap-y-2 py-2 pr-2 pl-5">
      <Checkbox
        variant="accent"
        label={
          <>
            <span className="sr-only">Auto-save for </span>
            {systemTitle}
          </>
        }
        checked={enabled}
        onChange={(enabled) => setAutoSaveSystemOverride(systemCode, { enabled })}
      />
      <AutoSaveIntervalPicker
        value={autoSaveIntervalNearest(intervalSeconds)}
        disabled={!enabled}
        onChange={(intervalSeconds) => setAutoSaveSystemOverride(systemCode, { intervalSeconds })}
      />
    </section>
  )
}

interface AutoSaveIntervalPickerProps {
  value: number
  onChange: (seconds: number) => void
  disabled?: boolean
}

/**
 * Exactly matching `value` marks a button as pressed, so the caller must pass one of
 * `AUTO_SAVE_INTERVALS`. Disabling the fieldset disables all its buttons.
 */
const AutoSaveIntervalPicker = ({ value, onChange, disabled = false }: AutoSaveIntervalPickerProps) => (
  <fieldset aria-label="Auto-save interval" disabled={disabled} className="emulator-intervals">
    {AUTO_SAVE_INTERVALS.map((seconds) => (
      <button key={seconds} type="button" aria-pressed={seconds === value} onClick={() => onChange(seconds)}>
        {seconds}s
      </button>
    ))}
  </fieldset>
)
