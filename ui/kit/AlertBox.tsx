import { CircleCheck, CircleX, Info, type LucideIcon, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'

export type AlertType = 'success' | 'error' | 'warning' | 'info'

const ICONS: Record<AlertType, LucideIcon> = {
  success: CircleCheck,
  error: CircleX,
  warning: TriangleAlert,
  info: Info,
}

interface AlertBoxProps {
  type: AlertType
  title?: ReactNode
  message?: ReactNode
  /** Buttons or lists under the text. */
  children?: ReactNode
}

export function AlertBox({ type, title, message, children }: AlertBoxProps) {
  const Icon = ICONS[type] ?? Info
  return (
    <div className="kit-alert" data-type={type}>
      <Icon size={20} aria-hidden className={`kit-alert-icon ${message ? 'self-start' : 'self-center'}`} />
      <div className="min-w-0">
        {title && <p className="kit-alert-title">{title}</p>}
        {message && <div className="kit-alert-message">{message}</div>}
        {children}
      </div>
    </div>
  )
}
