/*
 * Gives the bar's icon buttons one look and one kind of tooltip. The class string is exported by
 * itself for buttons that need other markup, such as the one for the music player.
 */
import type { LucideIcon } from 'lucide-react'
import { createContext, useContext } from 'react'
import { Tooltip } from '../../kit/Tooltip'

/** Where the bar's tooltips are drawn: inside the bar, because it undoes the page's zoom. */
export const TooltipLayerContext = createContext<HTMLElement | null>(null)

interface TitleBarButtonProps {
  icon: LucideIcon
  /** Tooltip and accessible name. */
  label: string
  onClick: () => void
  isHighlighted?: boolean
  /**
   * Goes to the tooltip's reference element, not to the button.
   */
  className?: string
}

export const TITLE_BAR_BUTTON =
  'flex size-10 items-center justify-center rounded-lg transition-colors hover:bg-elevated hover:text-bright active:bg-muted'

export function TitleBarButton({
  icon: Icon,
  label,
  onClick,
  isHighlighted = false,
  className = '',
}: TitleBarButtonProps) {
  // The layer is null while the bar renders for the first time. Once its element is set, the
  // context changes and the buttons render again with it.
  return (
    <Tooltip label={label} portalRoot={useContext(TooltipLayerContext)} referenceClassName={`inline-flex ${className}`}>
      <button
        type="button"
        tabIndex={-1}
        aria-label={label}
        className={`${TITLE_BAR_BUTTON} ${isHighlighted ? 'text-accent hover:text-accent' : ''}`}
        onClick={onClick}
      >
        <Icon size={20} strokeWidth={1.75} aria-hidden />
      </button>
    </Tooltip>
  )
}
