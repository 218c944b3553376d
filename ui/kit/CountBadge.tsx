import { formatNumber } from './format/formatters'

interface CountBadgeProps {
  count: number
  /** "accent" asks for attention. */
  tone?: 'quiet' | 'accent'
  /** Shows "0" for none, in place of nothing. */
  hasZero?: boolean
  className?: string
}

/** How many there are. */
export const CountBadge = ({ count, tone = 'quiet', hasZero = false, className = '' }: CountBadgeProps) =>
  (count > 0 || hasZero) && (
    <span className={`kit-count ${className}`} data-tone={tone}>
      {formatNumber(count)}
    </span>
  )
