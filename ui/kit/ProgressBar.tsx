/*
 * Draws a progress bar with an optional row of labels, and a plain dividing line. The value is
 * first limited to 0 to 100; screen readers get that number at once, while the visible width
 * follows through `useSteps`, which holds changes back so that the CSS transition has time to
 * move.
 */
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'

export { AlertBox } from './AlertBox'

interface DividerProps {
  children?: ReactNode
  className?: string
}

export function Divider({ children, className = 'px-4 py-2' }: DividerProps) {
  return (
    <div className={`w-full ${className}`}>
      {children}
      <div className="h-px bg-muted" />
    </div>
  )
}

interface ProgressBarProps {
  /** Percent. */
  value: number
  /** What makes progress, for screen readers. Not needed where the left label says it. */
  label?: string
  size?: 'xs' | 'sm' | 'md'
  labelRow?: { left?: ReactNode; right?: ReactNode; leftClassName?: string; rightClassName?: string }
  className?: string
  trackClassName?: string
  fillClassName?: string
  labelRowClassName?: string
}

// A width that changed with every frame would begin its transition again each time, and never move.
const STEP_MS = 100

const HEIGHTS = { xs: 'h-1', sm: 'h-1.5', md: 'h-2.5' }

export function ProgressBar({
  value,
  label,
  size = 'md',
  labelRow,
  className = '',
  trackClassName = '',
  fillClassName = 'theme-gradient',
  labelRowClassName = 'mb-2',
}: ProgressBarProps) {
  // `|| 0` catches NaN, which `Math.min` and `Math.max` would pass on. 130 becomes 100, and -5
  // becomes 0.
  const percent = Math.min(100, Math.max(0, value || 0))
  const percentShown = useSteps(percent)
  const labelId = useId()
  return (
    <div className={`w-full ${className}`}>
      {labelRow && (
        <div className={`flex min-h-5 items-center justify-between gap-2 text-xs ${labelRowClassName}`}>
          <div id={labelId} className={`min-w-0 flex-1 ${labelRow.leftClassName ?? 'text-primary'}`}>
            {labelRow.left}
          </div>
          <div className={`shrink-0 tabular-nums ${labelRow.rightClassName ?? 'text-primary'}`}>{labelRow.right}</div>
        </div>
      )}
      <div
        role="progressbar"
        aria-label={label}
        aria-labelledby={label === undefined && labelRow?.left ? labelId : undefined}
        aria-valuenow={percent}
        aria-valuemin={0}
        aria-valuemax={100}
        className={`w-full overflow-hidden rounded-full bg-deep ${HEIGHTS[size]} ${trackClassName}`}
      >
        <div
          className={`h-full rounded-full transition-[width] duration-300 ease-linear ${fillClassName}`}
          style={{ width: `${percentShown}%` }}
        />
      </div>
    </div>
  )
}

/** The value, at most once for each step. */
function useSteps(value: number): number {
  const [shown, setShown] = useState(value)
  const latest = useRef(value)
  // Written on every render, so a timer started earlier still finds the newest value.
  latest.current = value
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Clears the timer on unmount only. Clearing it on each change would restart the wait, and a
  // value that changes faster than the step would never show.
  useEffect(() => () => clearTimeout(timer.current), [])
  useEffect(() => {
    if (value === shown) return
    // A pending timer is kept: if 10, 12 and 15 arrive within one step, the bar goes straight to
    // 15.
    timer.current ??= setTimeout(() => {
      // Emptied so that the next change can start a timer again.
      timer.current = undefined
      setShown(latest.current)
    }, STEP_MS)
  }, [value, shown])
  return shown
}
