import type { ReactNode } from 'react'

interface GameActionButtonProps {
  icon?: ReactNode
  label: string
  isFocused: boolean
  /** The main action of the page, which starts the game. */
  isMain?: boolean
  /** For a button that switches something. */
  isPressed?: boolean
  isBusy?: boolean
  onPress: () => void
}

/** One of the large buttons of the game's page. */
export const GameActionButton = ({
  icon,
  label,
  isFocused,
  isMain = false,
  isPressed,
  isBusy = false,
  onPress,
}: GameActionButtonProps) => (
  <button
    type="button"
    tabIndex={-1}
    className="bp-action"
    data-main={isMain || undefined}
    data-highlighted={isFocused || undefined}
    aria-pressed={isPressed}
    disabled={isBusy}
    onClick={onPress}
  >
    {icon}
    <span className="truncate">{label}</span>
  </button>
)
