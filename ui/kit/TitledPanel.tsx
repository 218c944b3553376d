import type { ReactNode } from 'react'

interface TitledPanelProps {
  title?: ReactNode
  subtitle?: ReactNode
  /** Replaces the usual distance between the parts. */
  className?: string
  children?: ReactNode
}

/** One step of a screen that leads the player through several. */
export const TitledPanel = ({ title, subtitle, className = 'gap-5', children }: TitledPanelProps) => (
  <section className={`kit-panel ${className}`}>
    {(title || subtitle) && (
      <header>
        {title && <h2 className="font-semibold text-bright text-xl tracking-tight">{title}</h2>}
        {subtitle && <p className="mt-1">{subtitle}</p>}
      </header>
    )}
    {children}
  </section>
)
