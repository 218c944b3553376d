import { ArrowRight } from 'lucide-react'

interface BigPictureViewAllCardProps {
  /** In pixels. */
  width: number
  height: number
  /** Fills the width of its place. */
  stretch?: boolean
  isSelected: boolean
  isFocused: boolean
  label?: string
  countLabel?: string
  contextLabel?: string
}

/** The tile that ends a row, and leads to its whole list. */
export const BigPictureViewAllCard = ({
  width,
  height,
  stretch = false,
  isSelected,
  isFocused,
  label = 'View all',
  countLabel = 'ALL',
  contextLabel = 'Browse the full list',
}: BigPictureViewAllCardProps) => (
  <div
    className="bp-view-all"
    data-highlighted={(isSelected && isFocused) || undefined}
    style={{ width: stretch ? '100%' : width, height }}
  >
    <span>
      <span className="bp-view-all-count">{countLabel}</span>
      <span className="bp-view-all-context">{contextLabel}</span>
    </span>
    <span className="bp-view-all-label">
      {label} <ArrowRight size={22} aria-hidden />
    </span>
  </div>
)
