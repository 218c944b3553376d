import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useDialogTitleId } from './useDialogTitleId'

interface ModalPanelProps {
  /** A short caption above the title. */
  label?: ReactNode
  title?: ReactNode
  /** One line below the title. */
  meta?: ReactNode
  onClose: () => void
  /** Under the title row, inside the header. */
  headerBottom?: ReactNode
  /** Between header and body. */
  afterHeader?: ReactNode
  bodyClassName?: string
  /** There is nothing to press in the body, so it takes the focus itself, and keys scroll it. */
  isReadOnly?: boolean
  footer?: ReactNode
  children?: ReactNode
}

/** The framed body of a dialog that fills the window. */
export function ModalPanel({
  label,
  title,
  meta,
  onClose,
  headerBottom,
  afterHeader,
  bodyClassName = '',
  isReadOnly = false,
  footer,
  children,
}: ModalPanelProps) {
  const titleId = useDialogTitleId()
  return (
    <div className="m-3 flex min-h-0 flex-1 flex-col overflow-hidden rounded-xl border border-line bg-base">
      <header className="shrink-0 border-line border-b px-6 py-4">
        <div className={`flex justify-between gap-4 ${headerBottom ? 'items-start' : 'items-center'}`}>
          {(label || title) && (
            <div className="min-w-0">
              {label && <p className="font-bold text-accent text-micro uppercase tracking-[0.12em]">{label}</p>}
              {title && (
                <h2 id={titleId} className="truncate font-semibold text-bright text-xl">
                  {title}
                </h2>
              )}
              {meta && <p className="mt-0.5 truncate font-mono text-2xs text-steel">{meta}</p>}
            </div>
          )}
          <button
            type="button"
            aria-label="Close"
            className="ml-auto flex size-8 shrink-0 items-center justify-center rounded-lg border border-muted transition-colors hover:border-accent hover:text-bright"
            onClick={onClose}
          >
            <X size={16} aria-hidden />
          </button>
        </div>
        {headerBottom && <div className="mt-3">{headerBottom}</div>}
      </header>
      {afterHeader}
      <div tabIndex={isReadOnly ? 0 : undefined} className={`min-h-0 flex-1 overflow-y-auto ${bodyClassName}`}>
        {children}
      </div>
      {footer}
    </div>
  )
}
