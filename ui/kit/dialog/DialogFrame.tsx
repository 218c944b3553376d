import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '../buttons/IconButton'
import { Modal } from '../Modal'
import { useDialogTitleId } from '../useDialogTitleId'

interface DialogFrameProps {
  isOpen: boolean
  /** Asks the owner to close it: the close button, a press beside the dialog, Escape, "back" on the gamepad. */
  onClose: () => void
  title: ReactNode
  /** One quiet line below the title. */
  meta?: ReactNode
  /** The buttons, from the right. */
  footer?: ReactNode
  /** In pixels; narrower in a small window, and wider on a television. */
  width?: number
  children?: ReactNode
}

/** A dialog with title, body and footer. What is too high for the window scrolls in the body. */
export const DialogFrame = ({ isOpen, onClose, ...frame }: DialogFrameProps) => (
  <Modal isOpen={isOpen} closeModal={onClose} lockScroll>
    <Frame onClose={onClose} {...frame} />
  </Modal>
)

function Frame({ onClose, title, meta, footer, width = 480, children }: Omit<DialogFrameProps, 'isOpen'>) {
  const titleId = useDialogTitleId()
  return (
    <div className="kit-dialog" style={{ width: `calc(${width}px * var(--kit-scale))` }}>
      <header className="kit-dialog-header">
        <div className="min-w-0 flex-1">
          <h2 id={titleId} className="kit-dialog-title">
            {title}
          </h2>
          {meta && <p className="kit-dialog-meta">{meta}</p>}
        </div>
        <IconButton label="Close" onClick={onClose}>
          <X size={18} aria-hidden />
        </IconButton>
      </header>
      {children && <div className="kit-dialog-body">{children}</div>}
      {footer && <footer className="kit-dialog-footer">{footer}</footer>}
    </div>
  )
}
