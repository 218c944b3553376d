import { LoaderCircle } from 'lucide-react'

interface SpinnerProps {
  /** In pixels. */
  size?: number
  /** Stays out of sight while it may soon be over: a screen that loads at once does not flicker. */
  isLate?: boolean
  className?: string
}

/** Work is in progress. */
export function Spinner({ size = 32, isLate = false, className = '' }: SpinnerProps) {
  return (
    <div className={`kit-spinner ${className}`} data-late={isLate || undefined}>
      <LoaderCircle size={size} className="animate-spin" aria-hidden />
    </div>
  )
}
