/**
 * Draws the thin vertical line that sets groups of the bar apart.
 */
export function Separator() {
  return <div className="mx-2 h-6 w-px shrink-0 bg-elevated" />
}
