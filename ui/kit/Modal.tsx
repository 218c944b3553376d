import { type ReactNode, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { isInTopLayer } from '../input/topLayers'
import { useTopLayer } from '../input/useTopLayer'
import { DialogTitleContext } from './useDialogTitleId'
import { useFocusInside } from './useFocusInside'

interface ModalProps {
  isOpen: boolean
  /** Asks the owner to close the dialog. */
  closeModal: () => void
  /** False keeps the dialog open, over unsaved changes perhaps. Asked before it begins to leave. */
  mayClose?: () => boolean
  children: ReactNode
  /** For screen readers, where the content shows no title of its own. */
  label?: string
  /** Classes of the outer layer, such as a stacking level above that of another dialog. */
  theme?: string
  lockScroll?: boolean
  /** A sheet that fills the window below the title bar; on a television, the whole window. */
  fillWindow?: boolean
}

const LEAVE_MS = 300

export function Modal({ isOpen, ...modal }: ModalProps) {
  const [isMounted, setIsMounted] = useState(false)
  useEffect(() => setIsMounted(true), [])
  return isMounted && isOpen ? createPortal(<ModalLayer {...modal} />, document.body) : null
}

function ModalLayer({
  closeModal,
  mayClose = () => true,
  children,
  label,
  theme = '',
  lockScroll = false,
  fillWindow = false,
}: Omit<ModalProps, 'isOpen'>) {
  const [isLeaving, setIsLeaving] = useState(false)
  const isPressOutside = useRef(false)
  const onLeft = useEffectEvent(closeModal)
  const boxRef = useFocusInside()
  const titleId = useId()
  const leave = () => {
    if (mayClose()) setIsLeaving(true)
  }
  useTopLayer([boxRef], true, leave, 'dialog')

  useEffect(() => {
    if (!isLeaving) return
    const timer = setTimeout(() => {
      // Shows the dialog again when its owner keeps it open.
      setIsLeaving(false)
      onLeft()
    }, LEAVE_MS)
    return () => clearTimeout(timer)
  }, [isLeaving])

  return (
    <div className={`kit-modal ${theme}`} data-fill={fillWindow || undefined} data-leaving={isLeaving || undefined}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: keys close the dialog as the top layer. */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys close the dialog as the top layer. */}
      <div
        className="kit-modal-backdrop"
        data-locked={lockScroll || undefined}
        // A text selected in the dialog may end outside of it, which is no wish to leave.
        // A press that closes a menu over the dialog leaves the dialog open.
        onMouseDown={(event) => {
          isPressOutside.current = event.target === event.currentTarget && isInTopLayer(boxRef.current)
        }}
        onClick={(event) => {
          if (event.target === event.currentTarget && isPressOutside.current) leave()
        }}
      >
        <FocusReturn to={() => tabStops(boxRef.current).at(-1)} />
        <div
          ref={boxRef}
          role="dialog"
          aria-modal
          aria-label={label}
          aria-labelledby={label === undefined ? titleId : undefined}
          tabIndex={-1}
          className="kit-modal-box"
        >
          {/* Inside a section, a <header> is no landmark of the page. */}
          <section className="contents">
            <DialogTitleContext value={titleId}>{children}</DialogTitleContext>
          </section>
        </div>
        <FocusReturn to={() => tabStops(boxRef.current)[0]} />
      </div>
    </div>
  )
}

/** The Tab key goes round inside the dialog, not on to the page behind it. */
function FocusReturn({ to }: { to: () => HTMLElement | undefined }) {
  // biome-ignore lint/a11y/noStaticElementInteractions: it only catches the focus and hands it on.
  // biome-ignore lint/a11y/noNoninteractiveTabindex: it only catches the focus and hands it on.
  return <span tabIndex={0} className="absolute" onFocus={() => to()?.focus()} />
}

function tabStops(box: HTMLElement | null): HTMLElement[] {
  const elements = box?.querySelectorAll<HTMLElement>('a[href], button, input, select, textarea, [tabindex]') ?? []
  return [...elements].filter((element) => element.tabIndex >= 0 && !element.matches(':disabled, [type="hidden"]'))
}
