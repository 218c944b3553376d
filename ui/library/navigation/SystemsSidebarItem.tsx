/*
 * Draws one row of the sidebar, either for a system or for another place. Given a system, it
 * derives the label, the short text, the mark and the click from it and from the navigation
 * context; properties passed in take precedence. The wide and the narrow form share the same
 * button properties, so both behave alike when pressed.
 */
import type { LucideIcon } from 'lucide-react'
import { SystemShortCodeType } from '../../../common/enumerations'
import type { System } from '../../../common/records'
import { Tooltip } from '../../kit/Tooltip'
import { useLibraryNavigation } from './LibraryNavigationProvider'
import { SystemContextMenuButton } from './SystemContextMenuButton'

interface SystemsSidebarItemProps {
  /** Absent for a row that leads somewhere else. */
  system?: System
  /** Draws the narrow form: an icon or a short text, with the label in a tooltip. */
  isMinimized?: boolean
  /** Opens the system's page when absent. */
  onClick?: () => void
  /**
   * When absent, the row is marked if its system is the active one. An explicit `false` keeps it
   * unmarked.
   */
  isActive?: boolean
  label?: string
  minimizedLabel?: string
  minimizedIcon?: LucideIcon
  showAccentBar?: boolean
  /**
   * Has an effect only in the wide form of a row with a system.
   */
  showContextMenu?: boolean
}

/**
 * Widened to plain string keys, so that looking up a code without a short form gives `undefined`
 * and the code itself is shown.
 */
const shortCodes: Partial<Record<string, string>> = SystemShortCodeType

export function SystemsSidebarItem({
  system,
  isMinimized = false,
  onClick,
  isActive,
  label = system?.title ?? '',
  minimizedLabel = system ? (shortCodes[system.code] ?? system.code) : label,
  minimizedIcon: MinimizedIcon,
  showAccentBar = false,
  showContextMenu = true,
}: SystemsSidebarItemProps) {
  const { activeSystemCode, navigateToSystem } = useLibraryNavigation()
  const isMarked = isActive ?? (system !== undefined && system.code === activeSystemCode)
  // A row with neither a click handler nor a system does nothing when pressed.
  const onOpen = onClick ?? (() => system && navigateToSystem(system))
  const tone = isMarked ? 'bg-accent/10 font-semibold text-accent' : 'font-medium text-steel hover:text-bright'
  // The narrow button shows only an icon or a short text, so it needs the label as its accessible
  // name. The wide one has the label as its text.
  const button = {
    type: 'button',
    'aria-label': isMinimized ? label : undefined,
    'aria-current': isMarked ? 'page' : undefined,
    onClick: onOpen,
  } as const

  // An icon wins over the short text. This form has no menu button.
  if (isMinimized)
    return (
      <Tooltip label={label} placement="right" referenceClassName="flex justify-center">
        <button
          {...button}
          className={`flex h-9 w-full items-center justify-center rounded-md font-semibold text-micro tracking-tight transition-colors focus-visible:outline-offset-[-2px] ${tone}`}
        >
          {MinimizedIcon ? <MinimizedIcon size={18} strokeWidth={1.8} aria-hidden /> : minimizedLabel}
        </button>
      </Tooltip>
    )
  // The `group` class is what the menu button's hover and focus styles refer to; without it that
  // button would stay at zero width until its menu is open. The two buttons stand side by side
  // because one button may not contain another.
  return (
    <div className="group relative flex items-center">
      <button
        {...button}
        title={label}
        className={`flex min-w-0 flex-1 items-center gap-2 rounded-md py-1.5 pl-2 text-left text-compact transition-colors focus-visible:outline-offset-[-2px] ${system ? 'pr-2' : 'pr-0.5'} ${tone}`}
      >
        {showAccentBar && (
          <span aria-hidden className={`h-3 w-0.5 shrink-0 rounded-full bg-accent ${isMarked ? '' : 'opacity-40'}`} />
        )}
        <span className="truncate">{label}</span>
      </button>
      {system && showContextMenu && <SystemContextMenuButton system={system} />}
    </div>
  )
}
