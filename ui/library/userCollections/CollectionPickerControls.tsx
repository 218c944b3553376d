/*
 * Two small controls for the rows and forms of the picker: an icon button and a name field. The
 * field keeps no text of its own, and turns Enter, Escape and the 'back' action into the callbacks
 * of its owner.
 */
import { type ReactNode, useEffect, useRef } from 'react'
import { useInputScope } from '../../input/useInputScope'

interface PickerButtonProps {
  title: string
  /**
   * Replaces the default 'flex' instead of adding to it, so a caller's own classes must set the
   * display, without which the picture is not centred.
   */
  className?: string
  onClick: () => void
  children: ReactNode
}

/** A small button with a picture only. */
export const PickerButton = ({ title, className = 'flex', onClick, children }: PickerButtonProps) => (
  <button
    type="button"
    title={title}
    aria-label={title}
    className={`size-7 shrink-0 items-center justify-center rounded text-steel hover:bg-elevated hover:text-bright focus-visible:-outline-offset-2 ${className}`}
    onClick={onClick}
  >
    {children}
  </button>
)

interface PickerInputProps {
  value: string
  label: string
  placeholder?: string
  disabled?: boolean
  onChange: (text: string) => void
  onEnter: () => void
  onEscape: () => void
}

/** The name of a collection, ready to be typed. */
export function PickerInput({ label, onChange, onEnter, onEscape, ...input }: PickerInputProps) {
  const ref = useRef<HTMLInputElement>(null)
  // Runs on mount only. An existing name is selected as a whole, so the first key typed replaces
  // it, and the page does not scroll.
  useEffect(() => {
    ref.current?.focus({ preventScroll: true })
    ref.current?.select()
  }, [])
  // 'back' does the same as Escape; the result is true for that action alone.
  useInputScope((action) => {
    if (action === 'back') onEscape()
    return action === 'back'
  })
  return (
    <input
      {...input}
      ref={ref}
      type="text"
      aria-label={label}
      autoComplete="off"
      className="h-8 w-full min-w-0 rounded border border-elevated bg-base px-2 text-compact text-bright outline-none placeholder:text-hint focus:border-accent"
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={(event) => {
        // All other keys go on untouched, so ordinary typing works as usual.
        if (event.key !== 'Enter' && event.key !== 'Escape') return
        // Enter and Escape end the typing, and must not close the popover around the field.
        event.stopPropagation()
        event.preventDefault()
        if (event.key === 'Enter') onEnter()
        else onEscape()
      }}
    />
  )
}
