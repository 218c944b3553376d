/** What the options bar hands to each panel that it opens. */
export interface OptionPanelProps {
  /** Back to the game. */
  onClose(): void
  /** Back to the options bar. */
  onBarOpen(): void
}
