import type { ReactNode } from 'react'

interface LibraryPageProps {
  /** Stays above the content while that scrolls. */
  header: ReactNode
  children: ReactNode
}

/** A page of the library whose content fills the window and scrolls in itself. */
export const LibraryPage = ({ header, children }: LibraryPageProps) => (
  <div className="flex h-full min-h-0 flex-col">
    <div className="shrink-0 px-6 pt-6 pb-2">{header}</div>
    <div className="relative min-h-0 flex-1">{children}</div>
  </div>
)
