import type { ReactNode } from 'react'
import { ActionButton } from './buttons/ActionButton'

interface ActionCardProps {
  title: ReactNode
  icon: ReactNode
  body?: ReactNode
  footer?: ReactNode
  actionLabel: string
  actionIcon?: ReactNode
  actionDisabled?: boolean
  onActionClick: () => void
  className?: string
}

/** The one thing that a step asks of the player, with the button that does it. */
export const ActionCard = ({
  title,
  icon,
  body,
  footer,
  actionLabel,
  actionIcon,
  actionDisabled = false,
  onActionClick,
  className = '',
}: ActionCardProps) => (
  <div className={`kit-action-card ${className}`}>
    <div className="kit-choice-icon">{icon}</div>
    <div className="min-w-0 flex-1">
      <p className="font-semibold text-base text-bright">{title}</p>
      {body && <div className="mt-0.5">{body}</div>}
      {footer && <div className="mt-1.5 break-all font-mono text-steel text-xs">{footer}</div>}
    </div>
    <ActionButton disabled={actionDisabled} className="shrink-0 max-sm:w-full" onClick={onActionClick}>
      {actionIcon}
      {actionLabel}
    </ActionButton>
  </div>
)
