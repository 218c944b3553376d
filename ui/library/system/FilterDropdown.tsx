/*
 * A button that unfolds a list of choices below itself. Whether the list is open is kept here,
 * while the chosen item goes up to the parent. A choice does not fold the list by itself: in the
 * filter toolbar the parent closes the whole popover, and this list disappears with it.
 */
import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTopLayer } from '../../input/useTopLayer'
import { useMenuFocus } from '../../kit/menu/useMenuFocus'
import type { FilterChoice, FilterItem } from './toolbarFilters'

interface FilterDropdownProps {
  filter: FilterChoice
  /**
   * Receives the whole item, from which the parent takes the changes to apply.
   */
  onChoose: (item: FilterItem) => void
}

/**
 * The chevron stands in where a filter brings no icon of its own.
 */
export function FilterDropdown({ filter: { title, icon: Icon = ChevronDown, items }, onChoose }: FilterDropdownProps) {
  const [isOpen, setIsOpen] = useState(false)
  const ref = useRef<HTMLDivElement>(null)
  // The element handed over contains both the button and the list, so the two belong to one layer.
  useTopLayer([ref], isOpen, () => setIsOpen(false))

  return (
    <div ref={ref} className="relative">
      <button
        type="button"
        aria-expanded={isOpen}
        className="flex h-9 w-full items-center justify-between gap-3 rounded-md border border-elevated bg-base px-3 text-compact text-primary transition-colors hover:border-muted hover:text-bright aria-expanded:border-accent"
        onClick={() => setIsOpen(!isOpen)}
      >
        <span className="truncate">{title}</span>
        <Icon size={14} className="shrink-0 text-steel" aria-hidden />
      </button>
      {isOpen && <FilterList title={title} items={items} onChoose={onChoose} />}
    </div>
  )
}

interface FilterListProps {
  title: string
  items: FilterItem[]
  onChoose: (item: FilterItem) => void
}

/**
 * A component of its own so that the focus handling begins when the list opens and ends when it
 * closes. Inside the drop-down the hook would live as long as the button.
 */
function FilterList({ title, items, onChoose }: FilterListProps) {
  const ref = useMenuFocus<HTMLFieldSetElement>()
  return (
    <fieldset
      ref={ref}
      aria-label={title}
      className="kit-context-menu absolute top-[calc(100%+4px)] left-0 max-h-72 w-full overflow-y-auto p-1"
    >
      {items.map((item) => (
        <button
          key={item.id}
          type="button"
          aria-pressed={item.isActive}
          className="flex w-full items-center justify-between gap-2 rounded px-2.5 py-1.5 text-left text-compact text-primary hover:bg-elevated hover:text-bright focus-visible:-outline-offset-2 aria-pressed:font-semibold aria-pressed:text-accent"
          onClick={() => onChoose(item)}
        >
          <span className="truncate">{item.label}</span>
          {item.icon && <item.icon size={14} className="shrink-0 text-steel" aria-hidden />}
        </button>
      ))}
    </fieldset>
  )
}
