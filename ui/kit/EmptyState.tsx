import type { ReactNode } from 'react'

interface EmptyStateProps {
  /** A large icon or a small drawing. */
  picture?: ReactNode
  title: ReactNode
  text?: ReactNode
  /** What the player can do about it: a button. */
  action?: ReactNode
  className?: string
}

/** In the place of a list that has nothing to show, or that could not be loaded. */
export const EmptyState = ({ picture, title, text, action, className = '' }: EmptyStateProps) => (
  <div className={`kit-empty ${className}`}>
    {picture && <div className="kit-empty-picture">{picture}</div>}
    <h2 className="kit-empty-title">{title}</h2>
    {text && <p className="kit-empty-text">{text}</p>}
    {action && <div className="kit-empty-action">{action}</div>}
  </div>
)
