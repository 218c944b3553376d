import type { ReactNode } from 'react'

export interface PageStat {
  value: ReactNode
  label: string
}

interface BigPicturePageHeaderProps {
  title: string
  /** Goes on after the title, in the accent colour. */
  titleAccent?: string
  subtitle?: string
  stats?: readonly PageStat[]
  /** At the right end. */
  trailing?: ReactNode
}

/** The first line of a page of the TV mode. */
export const BigPicturePageHeader = ({
  title,
  titleAccent,
  subtitle,
  stats = [],
  trailing,
}: BigPicturePageHeaderProps) => (
  <header className="bp-page-header">
    <div className="min-w-0">
      <h1 className="bp-page-title">
        {title}
        {titleAccent && <span className="bp-page-accent"> {titleAccent}</span>}
      </h1>
      {subtitle && <p className="bp-page-subtitle">{subtitle}</p>}
    </div>
    {(stats.length > 0 || trailing) && (
      <div className="flex shrink-0 items-center gap-7">
        {stats.map(({ value, label }) => (
          <span key={label} className="text-sm">
            <b className="text-bright text-lg">{value}</b> {label}
          </span>
        ))}
        {trailing}
      </div>
    )}
  </header>
)

interface BigPictureSectionTitleProps {
  title: string
  /** Quiet words after the title. */
  meta?: string
  trailing?: ReactNode
}

/** Above a row of cards. */
export const BigPictureSectionTitle = ({ title, meta, trailing }: BigPictureSectionTitleProps) => (
  <div className="bp-section-title">
    <h2>{title}</h2>
    {meta && <span className="text-hint text-xs">{meta}</span>}
    <span className="bp-section-rule" aria-hidden />
    {trailing}
  </div>
)
