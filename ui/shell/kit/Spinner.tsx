import { LoaderCircle } from 'lucide-react'

interface SpinnerProps {
  /** In pixels. */
  size?: number
  className?: string
}

/** Work is in progress. */
export function Spinner({ size = 32, className = '' }: SpinnerProps) {
  return (
    <div className={`kit-spinner ${className}`}>
      <LoaderCircle size={size} className="animate-spin" aria-hidden />
    </div>
  )
}
