import type { RefObject } from 'react'
import type { InputAction } from '../../input/InputBus'

/** What stands below the strip of systems: the dashboard, or the games of a system. */
export interface HomeBody {
  /** Whether there is anything in it to select. */
  canFocus(): boolean
  /** The actions of the body while it has the focus. */
  actionHandle(action: InputAction): boolean
  /** The dialogs of the body, which open wherever the focus is. */
  dialogOpen(action: InputAction): boolean
  /** Leads back to the selected card. */
  placeHref(): string
}

export interface HomeBodyProps {
  isFocused: boolean
  /** The home screen hands actions on through it. */
  bodyRef: RefObject<HomeBody | null>
  /** The player goes up to the strip. */
  onLeave: () => void
}
