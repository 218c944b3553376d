import { useEffect, useRef } from 'react'

export interface Chip {
  id: string
  label: string
  /** A quiet number after the label. */
  count?: number
}

interface ChipRowProps {
  label: string
  chips: readonly Chip[]
  selectedIndex: number
  /** The row has the focus, and not the list below it. */
  isFocused?: boolean
  onSelect: (index: number) => void
}

/** Narrows the list below it. The selected chip stays in view. */
export function ChipRow({ label, chips, selectedIndex, isFocused = false, onSelect }: ChipRowProps) {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    ref.current?.children[selectedIndex]?.scrollIntoView({ block: 'nearest', inline: 'center' })
  }, [selectedIndex])
  return (
    <div ref={ref} role="tablist" aria-label={label} className="bp-chips" data-focused={isFocused || undefined}>
      {chips.map(({ id, label: name, count }, index) => (
        <button
          key={id}
          type="button"
          role="tab"
          tabIndex={-1}
          aria-selected={index === selectedIndex}
          className="bp-filter-chip"
          onClick={() => onSelect(index)}
        >
          {name}
          {count !== undefined && <span className="opacity-70">{count}</span>}
        </button>
      ))}
    </div>
  )
}
