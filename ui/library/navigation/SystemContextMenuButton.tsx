import { EllipsisVertical } from 'lucide-react'
import { useRef } from 'react'
import type { System } from '../../../common/records'
import { SYSTEM_CONTEXT_MENU_OPEN, useSystemContextMenuStore } from './SystemContextMenuStore'

/** Stands at the end of a system's row while the row is hovered or has the focus. */
export function SystemContextMenuButton({ system }: { system: System }) {
  const triggerRef = useRef<HTMLButtonElement>(null)
  const onClick = () => {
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
      className="absolute right-0 rounded-md bg-deep/80 p-1.5 text-steel opacity-0 transition-colors hover:text-bright focus-visible:opacity-100 group-has-focus-visible:opacity-100 group-hover:opacity-100"
      onClick={onClick}
    >
      <EllipsisVertical size={14} aria-hidden />
    </button>
  )
}
