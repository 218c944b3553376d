import { autoUpdate, FloatingPortal, flip, offset, type Placement, shift, useFloating } from '@floating-ui/react'
import { type CSSProperties, type ReactNode, useId, useState } from 'react'

interface TooltipProps {
  label: ReactNode
  /** The element that the tooltip tells about. */
  children: ReactNode
  placement?: Placement
  referenceClassName?: string
  referenceStyle?: CSSProperties
  /** Where the floating tooltip is drawn. The document's body when absent. */
  portalRoot?: HTMLElement | null
  /** Draws the tooltip beside its reference, not floating above the page. */
  inline?: boolean
  /** A zoom of its own for an inline tooltip, whose surroundings undo the window's. */
  inlineScale?: number
}

const GAP = 8

export function Tooltip({
  label,
  children,
  placement = 'bottom',
  referenceClassName = 'inline-flex items-center justify-center',
  referenceStyle,
  portalRoot,
  inline = false,
  inlineScale = 1,
}: TooltipProps) {
  const [isOpen, setIsOpen] = useState(false)
  const id = useId()
  const { refs, floatingStyles } = useFloating({
    open: isOpen && !inline,
    placement,
    middleware: [offset(GAP), flip(), shift({ padding: GAP })],
    whileElementsMounted: autoUpdate,
  })

  return (
    // The wrapper only watches the pointer; what can be pressed is the element inside.
    <span
      ref={refs.setReference}
      aria-describedby={isOpen ? id : undefined}
      className={`${inline ? 'relative' : ''} ${referenceClassName}`}
      style={referenceStyle}
      onPointerEnter={() => setIsOpen(true)}
      onPointerLeave={() => setIsOpen(false)}
      onPointerDown={() => setIsOpen(false)}
    >
      {children}
      {isOpen && inline && (
        <span
          id={id}
          role="tooltip"
          data-placement={placement}
          className={`kit-tooltip kit-tooltip-inline ${inlineScale === 1 ? '' : 'own-zoom'}`}
          style={inlineScale === 1 ? undefined : ({ zoom: inlineScale, '--page-zoom': inlineScale } as CSSProperties)}
        >
          {label}
        </span>
      )}
      {isOpen && !inline && (
        <FloatingPortal root={portalRoot ?? undefined}>
          <div id={id} ref={refs.setFloating} role="tooltip" className="kit-tooltip" style={floatingStyles}>
            {label}
          </div>
        </FloatingPortal>
      )}
    </span>
  )
}
