import { type ReactNode, useEffect, useRef } from 'react'

interface InlineQuestionProps {
  /** Names the question for a screen reader. */
  label: string
  onCancel: () => void
  className?: string
  /** The last button in it has to cancel. */
  children: ReactNode
}

/**
 * A question that stands in the place of the control that asked it. That control had the focus, so "Cancel" gets it:
 * pressed once more, the same key must not confirm. Escape cancels, too.
 */
export function InlineQuestion({ label, onCancel, className, children }: InlineQuestionProps) {
  const ref = useRef<HTMLFieldSetElement>(null)
  useEffect(() => [...(ref.current?.querySelectorAll('button') ?? [])].at(-1)?.focus(), [])
  return (
    <fieldset
      ref={ref}
      aria-label={label}
      className={className}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return
        event.stopPropagation()
        onCancel()
      }}
    >
      {children}
    </fieldset>
  )
}
