import type { ReactNode } from 'react'

interface ProgressRingProps {
  /** Of the box that the ring is drawn in. */
  size: number
  radius: number
  strokeWidth: number
  /** 0 to 1, from the top. */
  share: number
  className?: string
  children: ReactNode
}

export function ProgressRing({ size, radius, strokeWidth, share, className = '', children }: ProgressRingProps) {
  const length = 2 * Math.PI * radius
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth }
  return (
    <div className={`quiz-ring ${className}`} style={{ width: size, height: size }}>
      <svg viewBox={`0 0 ${size} ${size}`} aria-hidden>
        <circle {...circle} />
        <circle
          {...circle}
          className="quiz-ring-part"
          strokeDasharray={length}
          strokeDashoffset={length * (1 - share)}
        />
      </svg>
      <div className="quiz-ring-text">{children}</div>
    </div>
  )
}
