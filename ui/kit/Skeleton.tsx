import type { CSSProperties } from 'react'

interface SkeletonProps {
  className?: string
  /** Its size, unless the classes give it. */
  style?: CSSProperties
}

/** The shape of what is still loading. */
export const Skeleton = ({ className = '', style }: SkeletonProps) => (
  <div aria-hidden className={`kit-skeleton ${className}`} style={style} />
)
