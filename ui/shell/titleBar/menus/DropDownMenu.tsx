/*
 * Draws a menu below its button and runs the entry that is chosen by pointer or input action. The
 * open state is held outside, in control, and the panel is mounted only while it is open, so the
 * marking starts afresh each time. Pointer and actions move the same index, current, which is also
 * what a confirm reads.
 */
import type { LucideIcon } from 'lucide-react'
import { type CSSProperties, Fragment, type ReactNode, useId, useRef, useState } from 'react'
import { useInputScope } from '../../../input/useInputScope'
import { useTopLayer } from '../../../input/useTopLayer'
import { Divider } from '../../../kit/ProgressBar'
import { useFocusInside } from '../../../kit/useFocusInside'
import type { MenuControl } from './useTitleBarMenus'

// From the button down to a little below the bar.
const BAR_GAP = 20

export interface MenuEntry {
  text: string
  icon: LucideIcon
  onChoose: () => void
}

interface DropDownMenuProps {
  control: MenuControl
  label: string
  /** Dividers stand between the groups. */
  groups: MenuEntry[][]
  /** The button that opens the menu. */
  children: ReactNode
  className?: string
  /**
   * Scales the panel. The gap to the bar is divided by it beforehand: at 1.25 the margin is 16 px,
   * which the zoom draws as 20.
   */
  zoom?: number
}

export function DropDownMenu({ control, children, ...panel }: DropDownMenuProps) {
  const ref = useRef<HTMLDivElement>(null)
  useTopLayer([ref], control.isOpen, control.close)
  return (
    <div ref={ref} className="relative">
      {children}
      {control.isOpen && <MenuPanel control={control} {...panel} />}
    </div>
  )
}

function MenuPanel({ control, label, groups, className = '', zoom = 1 }: Omit<DropDownMenuProps, 'children'>) {
  const id = useId()
  const ref = useFocusInside()
  // Opened by keys, the menu marks its first entry at once. Otherwise it starts at -1, which means
  // that none is marked.
  const [current, setCurrent] = useState(control.isOpenByKeys ? 0 : -1)
  // An empty group would add a divider with nothing beside it, and reading the text of its first
  // entry for the key would throw.
  const groupsShown = groups.filter((group) => group.length)
  // Gives the entries one numbering across all groups: after a group of two, the next group starts
  // at 2.
  const entries = groupsShown.flat()

  const choose = (entry: MenuEntry | undefined) => {
    // With nothing marked, the lookup at -1 gives undefined, so a confirm does nothing and the
    // menu stays open.
    if (!entry) return
    control.close()
    entry.onChoose()
  }

  useInputScope((action) => {
    const { length } = entries
    // Both directions wrap around. With three entries, down leads from -1 to 0 and from 2 to 0,
    // and up leads from -1 or 0 to 2.
    if (action === 'moveDown') setCurrent((current + 1) % length)
    else if (action === 'moveUp') setCurrent(current <= 0 ? length - 1 : current - 1)
    else if (action === 'moveLeft') control.step(-1)
    else if (action === 'moveRight') control.step(1)
    else if (action === 'confirm') choose(entries[current])
    else if (action === 'menu') control.close()
    // The answer is false for back alone, and no branch above closes the menu for it.
    return action !== 'back'
  })

  return (
    <div
      ref={ref}
      role="menu"
      tabIndex={-1}
      aria-label={label}
      aria-activedescendant={current < 0 ? undefined : `${id}-${current}`}
      className={`own-zoom absolute top-full right-0 rounded-xl border border-elevated bg-menus p-1.5 shadow-floating outline-none [app-region:no-drag] ${className}`}
      style={{ zoom, marginTop: BAR_GAP / zoom, '--page-zoom': zoom } as CSSProperties}
      onPointerLeave={() => setCurrent(-1)}
      onBlur={({ relatedTarget, currentTarget }) => {
        // Without a relatedTarget the focus has gone to no other element of the page, and the menu
        // stays open.
        if (relatedTarget && !currentTarget.contains(relatedTarget)) control.close()
      }}
    >
      {groupsShown.map((group, groupAt) => (
        <Fragment key={group[0].text}>
          {groupAt > 0 && <Divider className="px-2 py-1.5" />}
          {group.map((entry) => {
            // Finds the entry by identity, so the same object must not stand in the groups twice.
            const at = entries.indexOf(entry)
            const { icon: Icon, text } = entry
            return (
              <button
                key={text}
                id={`${id}-${at}`}
                type="button"
                role="menuitem"
                tabIndex={-1}
                data-current={at === current || undefined}
                className="flex h-9 w-full items-center gap-3 rounded-lg px-2.5 text-left text-compact data-current:bg-elevated data-current:text-bright data-current:[&>svg]:text-accent"
                onPointerMove={() => setCurrent(at)}
                onClick={() => choose(entry)}
              >
                <Icon size={18} strokeWidth={1.75} aria-hidden className="shrink-0 text-steel" />
                {text}
              </button>
            )
          })}
        </Fragment>
      ))}
    </div>
  )
}
