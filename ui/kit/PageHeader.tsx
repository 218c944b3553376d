/*
 * Draws a page's heading in one of two looks. `PageHeader` keeps the outer margin and classes to
 * itself and hands the remaining props to the title component that `variant` selects. The accent
 * look is an `h1` with at most one line below it; the default look is a smaller `h2` with room for
 * an icon, a description beside it and a subtitle below.
 */
import type { ReactNode } from 'react'

interface PageHeaderProps {
  title: ReactNode
  description?: ReactNode
  subTitle?: ReactNode
  icon?: ReactNode
  compact?: boolean
  variant?: 'default' | 'accent'
  className?: string
}

/**
 * In the accent look `compact` only narrows the bottom margin, and `icon` is not drawn.
 */
export function PageHeader({ compact = false, variant = 'default', className = '', ...texts }: PageHeaderProps) {
  return (
    <header className={`shrink-0 ${compact ? 'mb-2' : 'mb-4'} ${className}`}>
      {variant === 'accent' ? <AccentTitle {...texts} /> : <DefaultTitle {...texts} compact={compact} />}
    </header>
  )
}

function AccentTitle({ title, description, subTitle }: PageHeaderProps) {
  // There is room for one line only, so a description shows just when there is no subtitle.
  const line = subTitle || description
  return (
    <>
      <h1 className="text-title wrap-anywhere font-bold tracking-tight text-bright">{title}</h1>
      {line && <p className="mt-1 text-compact text-steel">{line}</p>}
    </>
  )
}

function DefaultTitle({ title, description, subTitle, icon, compact }: PageHeaderProps) {
  const textSize = compact ? 'text-2xs' : 'text-xs'
  return (
    <div className={`flex items-center ${compact ? 'gap-2' : 'gap-3'}`}>
      {icon && (
        <div className={`shrink-0 rounded-lg bg-elevated text-primary ${compact ? 'p-1.5' : 'p-3'}`}>{icon}</div>
      )}
      <div className="min-w-0">
        <div className="flex flex-wrap items-baseline gap-x-2">
          <h2 className={`wrap-anywhere font-semibold leading-snug text-bright ${compact ? 'text-sm' : 'text-lg'}`}>
            {title}
          </h2>
          {description && <span className={`text-steel ${textSize}`}>{description}</span>}
        </div>
        {subTitle && <p className={`mt-0.5 text-steel ${textSize}`}>{subTitle}</p>}
      </div>
    </div>
  )
}
