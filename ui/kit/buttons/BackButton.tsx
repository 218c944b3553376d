import { ArrowLeft } from 'lucide-react'
import { useInputScope } from '../../input/useInputScope'

interface BackButtonProps {
  onClick: () => void
  disabled?: boolean
  label?: string
  className?: string
}

/** One step back in a screen of several steps. The gamepad's "back" does the same. */
export function BackButton({ onClick, disabled = false, label = 'Back', className = '' }: BackButtonProps) {
  useInputScope((action, device) => {
    const isHandled = action === 'back' && device === 'gamepad'
    if (isHandled && !disabled) onClick()
    return isHandled
  })
  return (
    <button type="button" disabled={disabled} className={`kit-button-back ${className}`} onClick={onClick}>
      <ArrowLeft size={16} aria-hidden />
      {label}
    </button>
  )
}
