/*
 * Asks for a new title for a save state and hands it to the owner's save callback. The typed title
 * is trimmed and compared with the old one, and nothing is sent if it is empty or the same. While
 * a save runs, the dialog can be neither closed nor edited. A failure is shown inside the dialog
 * and as a toast, and the player can try again.
 */
import { useEffect } from 'react'
import { FormProvider, useForm, useFormContext } from 'react-hook-form'
import { AlertBox } from '../../kit/AlertBox'
import { toastError } from '../../kit/AppToasts'
import { Button, FormTextInput, SecondaryButton } from '../../kit/ComponentKit'
import { DialogFrame } from '../../kit/dialog/DialogFrame'
import { ipcErrorMessage } from '../../state/loader/channelErrors'

interface StateRenameDialogProps {
  isOpen: boolean
  title: string
  onSave: (title: string) => Promise<void>
  onClose: () => void
}

/** Stays open until the service has taken the new title. */
export function StateRenameDialog({ isOpen, onClose, ...form }: StateRenameDialogProps) {
  // The form exists only while the dialog is open, so every opening starts with the current title
  // and without old errors.
  return isOpen && <RenameForm {...form} onClose={onClose} />
}

function RenameForm({ title, onSave, onClose }: Omit<StateRenameDialogProps, 'isOpen'>) {
  const form = useForm({ defaultValues: { title } })
  const { isSubmitting, errors } = form.formState
  const typed = form.watch('title')?.trim() ?? ''
  // Serves the Cancel button and the frame's own closing, so neither can drop a save that is under
  // way.
  const cancel = () => {
    if (!isSubmitting) onClose()
  }
  const save = form.handleSubmit(async () => {
    // The Enter key submits the form past the disabled Save button, so the check is needed here
    // too. It then just closes.
    if (!typed || typed === title) return onClose()
    try {
      await onSave(typed)
      onClose()
    } catch (error) {
      console.error('Rename file state failed:', error)
      const message = ipcErrorMessage(error, 'Failed to rename. Please try again.')
      toastError(message)
      // A root error belongs to no field. It feeds the alert box above the input.
      form.setError('root', { message })
    }
  })
  return (
    <DialogFrame
      isOpen
      onClose={cancel}
      title="Rename save state"
      width={320}
      footer={
        <>
          <Button loading={isSubmitting} disabled={!typed || typed === title} onClick={save}>
            Save
          </Button>
          <SecondaryButton disabled={isSubmitting} onClick={cancel}>
            Cancel
          </SecondaryButton>
        </>
      }
    >
      <FormProvider {...form}>
        <form className="flex flex-col gap-4" onSubmit={save}>
          {errors.root?.message && <AlertBox type="error" message={errors.root.message} />}
          <TitleField isDisabled={isSubmitting} />
        </form>
      </FormProvider>
    </DialogFrame>
  )
}

function TitleField({ isDisabled }: { isDisabled: boolean }) {
  // The effect runs on opening, and again when the field is enabled after a failed save. Selecting
  // the text lets the player type over it.
  const { setFocus } = useFormContext()
  // The player has asked to type here. The field loses the focus while it is disabled.
  useEffect(() => {
    if (!isDisabled) setFocus('title', { shouldSelect: true })
  }, [isDisabled, setFocus])
  return <FormTextInput name="title" label="Title" placeholder="Enter new name..." disabled={isDisabled} />
}
