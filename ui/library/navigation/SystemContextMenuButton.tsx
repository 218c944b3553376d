/*
 * Draws the button that asks for a system's context menu but does not open the menu itself: a
 * press stores the system, then sends a window event carrying the button's ref. The listener
 * places the menu by that ref.
 */
import { EllipsisVertical } from 'lucide-react'
import { useRef } from 'react'
import type { System } from '../../../common/records'
import { useContextMenu } from '../../kit/ContextMenuProvider'
import { SYSTEM_CONTEXT_MENU_OPEN, useSystemContextMenuStore } from './SystemContextMenuStore'

/** Stands at the end of a system's row while the row is hovered or has the focus. */
export function SystemContextMenuButton({ system }: { system: System }) {
  const triggerRef = useRef<HTMLButtonElement>(null)
  // Compares the ref objects themselves, so only the button whose ref opened the menu counts as
  // open. It then keeps its width even when the pointer leaves the row.
  const isOpen = useContextMenu()?.contextMenuTriggerRef === triggerRef
  const onClick = () => {
    // Must come before the event: `dispatchEvent` runs the listeners at once, and they read the
    // system from the store.
    useSystemContextMenuStore.getState().setContextMenuSystem(system)
    window.dispatchEvent(new CustomEvent(SYSTEM_CONTEXT_MENU_OPEN, { detail: { triggerRef } }))
  }
  return (
    <button
      ref={triggerRef}
      id={`system-menu-${system.code}`}
      type="button"
      aria-label={`Actions for ${system.title}`}
      aria-haspopup="true"
      aria-expanded={isOpen}
      className={`h-7 shrink-0 overflow-hidden rounded-md text-steel hover:text-bright focus-visible:-outline-offset-2 group-hover:w-6 group-has-focus-visible:w-6 ${isOpen ? 'w-6' : 'w-0'}`}
      onClick={onClick}
    >
      <EllipsisVertical size={14} aria-hidden className="mx-auto" />
    </button>
  )
}
