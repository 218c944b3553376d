import type { ChangeEventHandler } from 'react'

interface CodeTextAreaProps {
  value: string
  onChange?: ChangeEventHandler<HTMLTextAreaElement>
  disabled?: boolean
  readOnly?: boolean
  placeholder?: string
  'aria-label'?: string
  rows?: number
  spellCheck?: boolean
  /** Takes the place of the whole look. */
  className?: string
  /** Added to the look. */
  classNameExtra?: string
}

/** Configuration texts and logs. */
export function CodeTextArea({
  rows = 10,
  spellCheck = true,
  className = 'kit-code-area',
  classNameExtra = '',
  ...area
}: CodeTextAreaProps) {
  return <textarea {...area} rows={rows} spellCheck={spellCheck} className={`${className} ${classNameExtra}`} />
}
