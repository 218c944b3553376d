import { formatNumber } from './format/formatters'

interface CountBadgeProps {
  count: number
  /** "accent" asks for attention. */
  tone?: 'quiet' | 'accent'
  className?: string
}

/** How many there are. Nothing for none. */
export const CountBadge = ({ count, tone = 'quiet', className = '' }: CountBadgeProps) =>
  count > 0 && (
    <span className={`kit-count ${className}`} data-tone={tone}>
      {formatNumber(count)}
    </span>
  )
