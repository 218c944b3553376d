import { autoUpdate, flip, offset, type Placement, shift, useFloating } from '@floating-ui/react'
import {
  createContext,
  type ReactNode,
  type RefObject,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { useTopLayer } from '../input/useTopLayer'

type ElementRef = RefObject<HTMLElement | null>

interface ContextMenu {
  triggerRef: ElementRef
  parentRef: ElementRef | null
  content: ReactNode
  placement: Placement
}

export interface ContextMenuContextValue {
  /** Opens the menu at its trigger. For the trigger of the open menu, replaces what the menu shows. */
  contextMenuOpen(
    triggerRef: ElementRef,
    content: ReactNode,
    parentRef?: ElementRef | null,
    options?: { placement?: Placement },
  ): void
  contextMenuClose(): void
  contextMenuIsOpen: boolean
  contextMenuTriggerRef: ElementRef | null
  contextMenuTriggerParentRef: ElementRef | null
}

const ContextMenuContext = createContext<ContextMenuContextValue | null>(null)

/** The one context menu that all screens share. */
export function ContextMenuProvider({ children }: { children: ReactNode }) {
  const [menu, setMenu] = useState<ContextMenu | null>(null)
  const triggerOpen = useRef<ElementRef | null>(null)
  const openTimer = useRef<ReturnType<typeof setTimeout>>(undefined)

  const menuSet = useCallback((next: ContextMenu | null) => {
    clearTimeout(openTimer.current)
    triggerOpen.current = next?.triggerRef ?? null
    setMenu(next)
  }, [])

  const contextMenuClose = useCallback(() => menuSet(null), [menuSet])

  const contextMenuOpen = useCallback<ContextMenuContextValue['contextMenuOpen']>(
    (triggerRef, content, parentRef = null, { placement = 'bottom-start' } = {}) => {
      const next = { triggerRef, content, parentRef, placement }
      const isOtherOpen = triggerOpen.current !== null && triggerOpen.current !== triggerRef
      menuSet(isOtherOpen ? null : next)
      // The old menu is gone before the new one takes its place.
      if (isOtherOpen) openTimer.current = setTimeout(() => menuSet(next))
    },
    [menuSet],
  )

  useEffect(() => () => clearTimeout(openTimer.current), [])

  const value = useMemo(
    () => ({
      contextMenuOpen,
      contextMenuClose,
      contextMenuIsOpen: menu !== null,
      contextMenuTriggerRef: menu?.triggerRef ?? null,
      contextMenuTriggerParentRef: menu?.parentRef ?? null,
    }),
    [contextMenuOpen, contextMenuClose, menu],
  )
  return (
    <ContextMenuContext value={value}>
      {children}
      {menu && <ContextMenuPanel menu={menu} onClose={contextMenuClose} />}
    </ContextMenuContext>
  )
}

function ContextMenuPanel({ menu, onClose }: { menu: ContextMenu; onClose: () => void }) {
  const { triggerRef, placement, content } = menu
  const { refs, floatingStyles } = useFloating({
    open: true,
    placement,
    strategy: 'fixed',
    elements: { reference: triggerRef.current },
    middleware: [offset(5), flip(), shift()],
    whileElementsMounted: autoUpdate,
  })

  useTopLayer([refs.floating, triggerRef], true, onClose)

  return (
    <div ref={refs.setFloating} className="kit-context-menu" style={floatingStyles}>
      {content}
    </div>
  )
}

/** Null outside a provider. */
export const useContextMenu = (): ContextMenuContextValue | null => useContext(ContextMenuContext)
