/*
 * Frames a debug tool's content under a heading, with the content following directly.
 */
import type { ReactNode } from 'react'

export const DebugBox = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <section className="debug-box">
    <h3 className="debug-title">{title}</h3>
    {children}
  </section>
)
