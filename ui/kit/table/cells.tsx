import type { ReactNode } from 'react'

/** A short code, such as that of a system. */
export const CodeChip = ({ children }: { children: ReactNode }) => (
  <span className="rounded-md bg-elevated px-2 py-0.5 font-mono text-2xs text-bright uppercase">{children}</span>
)

interface CutTextProps {
  text: string | null | undefined
  /** The whole of it under the pointer, where that says more than the text. */
  title?: string
  className?: string
}

/** One line, whose end is cut off where the column is too narrow. */
export const CutText = ({ text, title, className = '' }: CutTextProps) => (
  <span title={title ?? text ?? undefined} className={`block truncate ${className}`}>
    {text || '—'}
  </span>
)
