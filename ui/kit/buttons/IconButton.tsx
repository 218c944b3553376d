import type { ButtonHTMLAttributes, ReactNode, Ref } from 'react'
import { CountBadge } from '../CountBadge'

interface IconButtonProps extends Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'aria-label'> {
  /** What it does, for those who cannot see the icon, and as its title. */
  label: string
  children: ReactNode
  /** "cover" stands on a picture, and is seen while its card is hovered or has the focus. */
  look?: 'plain' | 'cover'
  /** Switched on, or its menu is open. On a cover it is then always seen. */
  isActive?: boolean
  /** A small number at its corner. */
  count?: number
  ref?: Ref<HTMLButtonElement>
}

export const IconButton = ({
  label,
  children,
  look = 'plain',
  isActive = false,
  count = 0,
  className = '',
  ...button
}: IconButtonProps) => (
  <button
    type="button"
    aria-label={label}
    title={label}
    {...button}
    className={`kit-icon-button ${className}`}
    data-look={look}
    data-active={isActive || undefined}
  >
    {children}
    <CountBadge count={count} tone="accent" className="kit-icon-button-count" />
  </button>
)
