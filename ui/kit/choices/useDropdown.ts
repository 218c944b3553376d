import { useCallback, useEffect, useRef, useState } from 'react'
import { useTopLayer } from '../../input/useTopLayer'

const SEARCH_FOCUS_MS = 100

/** Opening and closing of the table's dropdowns, which is all done with the pointer. */
export function useDropdown({ isAbleSearch }: { isAbleSearch: boolean }) {
  const [isOpen, setIsOpen] = useState(false)
  const [search, setSearch] = useState('')
  const controlRef = useRef<HTMLDivElement>(null)
  const listRef = useRef<HTMLDivElement>(null)

  const close = useCallback(() => {
    setIsOpen(false)
    setSearch('')
  }, [])

  useTopLayer([controlRef, listRef], isOpen, close)

  useEffect(() => {
    if (!isOpen || !isAbleSearch) return
    const timer = setTimeout(() => listRef.current?.querySelector('input')?.focus(), SEARCH_FOCUS_MS)
    return () => clearTimeout(timer)
  }, [isOpen, isAbleSearch])

  return { isOpen, setIsOpen, close, search, setSearch, controlRef, listRef }
}
