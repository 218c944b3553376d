import { type KeyboardEvent, useCallback, useEffect, useId, useRef, useState } from 'react'
import { useTopLayer } from '../../input/useTopLayer'

const SEARCH_FOCUS_MS = 100

/** Opening and closing of the table's dropdowns, by pointer, keys and gamepad. */
export function useDropdown({ label, isAbleSearch }: { label?: string; isAbleSearch: boolean }) {
  const [isOpen, setIsOpen] = useState(false)
  const [isOpenByKeys, setIsOpenByKeys] = useState(false)
  const [search, setSearch] = useState('')
  const listId = useId()
  const controlRef = useRef<HTMLDivElement>(null)
  const listRef = useRef<HTMLDivElement>(null)

  const close = useCallback(() => {
    setIsOpen(false)
    setSearch('')
  }, [])

  const toggle = (isByKeys: boolean) => {
    setIsOpenByKeys(isByKeys)
    setIsOpen(!isOpen)
  }

  useTopLayer([controlRef, listRef], isOpen, close)

  useEffect(() => {
    if (!isOpen || !isAbleSearch) return
    const timer = setTimeout(() => listRef.current?.querySelector('input')?.focus(), SEARCH_FOCUS_MS)
    return () => clearTimeout(timer)
  }, [isOpen, isAbleSearch])

  /** For the element that shows the choice and opens the list. Arrow keys are left to the steering of the focus. */
  const control = {
    ref: controlRef,
    role: 'combobox',
    tabIndex: 0,
    'aria-label': label,
    'aria-expanded': isOpen,
    'aria-controls': isOpen ? listId : undefined,
    onClick: () => toggle(false),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.target !== event.currentTarget || !(event.key === 'Enter' || event.key === ' ')) return
      event.preventDefault()
      event.stopPropagation()
      if (!event.repeat) toggle(true)
    },
  } as const
  return { isOpen, isOpenByKeys, close, search, setSearch, controlRef, listRef, listId, control }
}
