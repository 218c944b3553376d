/** The properties that the options bar passes to each panel. */
export interface OptionPanelProps {
  /** Returns to the game. */
  onClose(): void
  /** Returns to the options bar. */
  onBarOpen(): void
}
