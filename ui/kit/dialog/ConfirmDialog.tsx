import type { ReactNode } from 'react'
import { AlertBox } from '../AlertBox'
import { Button } from '../buttons/Button'
import { DangerButton } from '../buttons/DangerButton'
import { SecondaryButton } from '../buttons/SecondaryButton'
import { DialogFrame } from './DialogFrame'

interface ConfirmDialogProps {
  isOpen: boolean
  title: ReactNode
  /** What will happen. */
  message: ReactNode
  /** Of the button that does it. */
  confirmLabel: string
  /** "warning" is for what takes something away. */
  type?: 'warning' | 'info'
  /** Until it is done, the dialog cannot be closed. */
  isWorking: boolean
  onConfirm: () => void
  onClose: () => void
  /** Below the message. */
  children?: ReactNode
}

/** Asks before something is done that the player may not want. */
export function ConfirmDialog({
  isOpen,
  title,
  message,
  confirmLabel,
  type = 'warning',
  isWorking,
  onConfirm,
  onClose,
  children,
}: ConfirmDialogProps) {
  const cancel = () => {
    if (!isWorking) onClose()
  }
  const ConfirmButton = type === 'warning' ? DangerButton : Button
  return (
    <DialogFrame
      isOpen={isOpen}
      onClose={cancel}
      title={title}
      width={520}
      footer={
        <>
          <ConfirmButton loading={isWorking} onClick={onConfirm}>
            {confirmLabel}
          </ConfirmButton>
          <SecondaryButton disabled={isWorking} onClick={cancel}>
            Cancel
          </SecondaryButton>
        </>
      }
    >
      <AlertBox type={type} message={message} />
      {children}
    </DialogFrame>
  )
}
