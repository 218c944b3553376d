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

const END_LENGTH = 22
/** Two pieces of such a name would stand in the wrong order. */
const RIGHT_TO_LEFT = /[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** The name or path of a file, cut before its end: versions of a game often differ only there. */
export function CutFileName({ text, title, className = '' }: CutTextProps) {
  if (!text || RIGHT_TO_LEFT.test(text)) return <CutText text={text} title={title} className={className} />
  return (
    <span title={title ?? text} className={`flex whitespace-pre ${className}`}>
      <span className="shrink-[1000] truncate whitespace-pre">{text.slice(0, -END_LENGTH)}</span>
      <span className="flex min-w-0 justify-end overflow-hidden">{text.slice(-END_LENGTH)}</span>
    </span>
  )
}
