import type { ButtonHTMLAttributes, MouseEventHandler, ReactNode } from 'react'

export interface KitButtonProps {
  type?: ButtonHTMLAttributes<HTMLButtonElement>['type']
  loading?: boolean
  disabled?: boolean
  /** Stands above the button's own look. */
  className?: string
  onClick?: MouseEventHandler<HTMLButtonElement>
  children?: ReactNode
}

/** What the kit's buttons have in common. The Tab key passes them by: it moves between the inputs of a form. */
export function KitButton({
  type = 'button',
  loading = false,
  disabled = false,
  look,
  isMainAction,
  className = '',
  onClick,
  children,
}: KitButtonProps & { look: string; isMainAction?: boolean }) {
  return (
    <button
      type={type}
      tabIndex={-1}
      disabled={disabled || loading}
      aria-busy={loading || undefined}
      data-main-action={isMainAction || undefined}
      data-disabled={disabled || undefined}
      data-loading={loading || undefined}
      className={`${look} ${className}`}
      onClick={onClick}
    >
      {children}
    </button>
  )
}
