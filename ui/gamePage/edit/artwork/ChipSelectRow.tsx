/**
 * Draws a row of buttons for choosing one key out of several, and a grey row to show before the
 * choices are known. The row keeps no state: the caller passes `activeKey` and moves it in
 * `onChange`, which also fires for a click on the chip already pressed.
 */
interface ChipSelectRowProps {
  label?: string
  items: { key: string; label: string; count?: number }[]
  activeKey: string
  onChange: (key: string) => void
  disabled?: boolean
}

/** A labelled row of choices of which one holds. */
export const ChipSelectRow = ({ label = 'Type', items, activeKey, onChange, disabled = false }: ChipSelectRowProps) => (
  <div className="chip-row">
    {label && <span className="kit-field-label">{label}</span>}
    {items.map(({ key, label, count }) => (
      <button
        key={key}
        type="button"
        className="chip"
        aria-pressed={key === activeKey}
        disabled={disabled}
        onClick={() => onChange(key)}
      >
        <span className="truncate">{label}</span>
        {count !== undefined && <span className="font-mono">{count}</span>}
      </button>
    ))}
  </div>
)

/**
 * Pixel widths of the grey chips. Each one also serves as a React key, so they must stay distinct.
 */
const WIDTHS = [92, 124, 108, 84]

/** Stands in for a `ChipSelectRow` while its choices load. */
export const ChipSelectSkeleton = ({ label, count }: { label: string; count: number }) => (
  <div className="chip-row" aria-hidden>
    <span className="kit-field-label">{label}</span>
    {WIDTHS.slice(0, count).map((width) => (
      <span key={width} className="kit-skeleton h-7 rounded-full" style={{ width }} />
    ))}
  </div>
)
