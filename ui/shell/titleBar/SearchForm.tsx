/*
 * Holds the search field of the title bar. The typed text stays in this component until the form
 * is submitted, which puts it into the address of the search page; nothing is searched here. A
 * shortcut brings the focus into the field, and the down arrow hands it on to the page below.
 */
import { Search, X } from 'lucide-react'
import { type FormEvent, type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { shortcutKey } from '../../input/shortcutKey'
import { useHistoryNavigate } from '../../state/navigation/useHistoryNavigate'
import { Separator } from './Separator'

const SEARCH_PAGE = '/library/search'
const FIELD_ID = 'titlebar-search'

export function SearchForm() {
  const { navigate } = useHistoryNavigate()
  const [text, setText] = useState('')
  const fieldRef = useRef<HTMLInputElement>(null)

  useEffect(() => {
    const onShortcut = (event: WindowEventMap['keydown']) => {
      // Ctrl and the Meta key both work on every platform, although the hint in the field names
      // just one of them.
      if (!(event.ctrlKey || event.metaKey) || shortcutKey(event) !== 'k') return
      event.preventDefault()
      // With the old text selected, the next search replaces it.
      fieldRef.current?.focus()
      fieldRef.current?.select()
    }
    window.addEventListener('keydown', onShortcut)
    // Must get the same function that was added, or the listener would outlive the form.
    return () => window.removeEventListener('keydown', onShortcut)
  }, [])

  const onSubmit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // Encoding keeps special characters inside the title: a&b becomes title=a%26b. An empty field
    // navigates too, with an empty title.
    navigate(`${SEARCH_PAGE}?title=${encodeURIComponent(text)}`)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // This is false for other keys and null when the page has no enabled button. In both cases the
    // key keeps its usual effect in the field.
    const first = event.key === 'ArrowDown' && document.querySelector<HTMLElement>('main button:not(:disabled)')
    if (!first) return
    event.preventDefault()
    first.focus({ focusVisible: true } as FocusOptions)
  }
  // The clear button disappears together with the text, so the focus goes back to the field.
  const textClear = () => {
    setText('')
    fieldRef.current?.focus()
  }

  return (
    <>
      <Separator />
      <form
        className="@container flex h-10 min-w-0 max-w-[624px] flex-1 items-center gap-2.5 rounded-lg border border-elevated bg-base px-3 transition-colors focus-within:border-accent hover:not-focus-within:border-muted"
        onSubmit={onSubmit}
      >
        <Search size={17} aria-hidden className="shrink-0 text-steel" />
        <label htmlFor={FIELD_ID} className="sr-only">
          Search
        </label>
        <input
          ref={fieldRef}
          id={FIELD_ID}
          name={FIELD_ID}
          value={text}
          autoComplete="off"
          spellCheck={false}
          placeholder="Search games, systems, files…"
          className="h-full min-w-0 flex-1 text-bright text-sm outline-none placeholder:text-hint"
          onChange={(event) => setText(event.target.value)}
          onKeyDown={onKeyDown}
        />
        {text && (
          <button
            type="button"
            tabIndex={-1}
            aria-label="Clear search"
            className="flex size-6 shrink-0 items-center justify-center rounded transition-colors hover:bg-elevated hover:text-bright"
            onClick={textClear}
          >
            <X size={15} aria-hidden />
          </button>
        )}
        <kbd className="@3xs:block hidden shrink-0 rounded border border-elevated px-1.5 py-0.5 font-sans text-2xs text-steel">
          {ipc.platform === 'darwin' ? '⌘K' : 'Ctrl+K'}
        </kbd>
      </form>
    </>
  )
}
