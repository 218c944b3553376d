import { LayoutGrid } from 'lucide-react'
import { PlainButton } from './ComponentKit'

interface SectionHeaderProps {
  title: string
  /** Without it the section shows all there is. */
  onViewAll?: () => void
  /** The accessible name of the button, as "View all" alone does not tell what it leads to. */
  viewAllLabel?: string
  /** On the button, in place of "View all". */
  viewAllText?: string
  isDisabled?: boolean
}

export const SectionHeader = ({ title, onViewAll, ...button }: SectionHeaderProps) => (
  <header className="flex min-h-7 items-center justify-between gap-4">
    <h2 className="font-semibold text-bright text-xl tracking-tight">{title}</h2>
    {onViewAll && <ViewAllButton onClick={onViewAll} {...button} />}
  </header>
)

interface ViewAllButtonProps extends Pick<SectionHeaderProps, 'viewAllLabel' | 'viewAllText' | 'isDisabled'> {
  onClick: () => void
}

export const ViewAllButton = ({ onClick, viewAllLabel, viewAllText = 'View all', isDisabled }: ViewAllButtonProps) => (
  <PlainButton data-view-all size="small" aria-label={viewAllLabel} disabled={isDisabled} onClick={onClick}>
    <LayoutGrid size={13} aria-hidden /> {viewAllText}
  </PlainButton>
)
