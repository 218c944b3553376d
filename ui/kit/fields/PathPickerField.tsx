/*
 * Draws a text input registered with the surrounding form, beside a button that fills the same
 * field from a folder or file dialog. The dialogs come from `PathDialogsContext`, the value and
 * its error from the form. Typing and picking therefore end in one form value, and the dialog
 * opens from whatever that value is at the time.
 */
import { File, Folder } from 'lucide-react'
import { useContext, useId } from 'react'
import { useFormContext } from 'react-hook-form'
import { PlainButton } from '../buttons/PlainButton'
import { FieldLabel } from './FieldLabel'
import { type FileFilter, PathDialogsContext } from './pathDialogs'
import { useFieldError } from './useFieldError'

interface PathPickerFieldProps {
  name: string
  label: string
  required?: boolean
  disabled?: boolean
  /** What the browse button lets the player pick. */
  browseMode?: 'folder' | 'file'
  /** Where browsing starts while the field is empty. */
  defaultPath?: string
  dialogTitle?: string
  filters?: FileFilter[]
  className?: string
  wrapperClassName?: string
}

/** A path that the player types or picks. */
export function PathPickerField({
  name,
  label,
  required = false,
  disabled = false,
  browseMode = 'file',
  defaultPath,
  dialogTitle,
  filters,
  className = '',
  wrapperClassName = '',
}: PathPickerFieldProps) {
  const id = useId()
  const { register, setValue, getValues } = useFormContext()
  const error = useFieldError(name)
  const dialogs = useContext(PathDialogsContext)

  const browse = async () => {
    // `||` also passes over an empty text: an empty field with the default "/home" starts there,
    // but once it holds "/games", browsing starts at "/games".
    const start = { title: dialogTitle || `Select ${label}`, defaultPath: getValues(name) || defaultPath }
    try {
      // Without dialogs in the context this gives undefined, which ends like a cancelled dialog.
      // The `await` has to stay inside the `try`, or a rejected dialog would escape the `catch`.
      const path = await (browseMode === 'folder'
        ? dialogs?.folderSelect(start)
        : dialogs?.fileSelect({ ...start, filters }))
      // A pick counts as the player's own change. Validating at once takes away a "Required"
      // message that an earlier submit left.
      if (path) setValue(name, path, { shouldDirty: true, shouldValidate: true })
    } catch (failure) {
      // After a failed dialog the player can still type the path.
      console.error('[PathPickerField] The dialog could not be opened:', failure)
    }
  }

  return (
    <div className={`kit-field ${wrapperClassName}`} data-disabled={disabled || undefined}>
      <FieldLabel label={label} htmlFor={id} required={required} />
      <div className="flex gap-2">
        <input
          {...register(name, { required })}
          id={id}
          type="text"
          disabled={disabled}
          spellCheck={false}
          aria-invalid={error !== null}
          className={`kit-input ${className}`}
        />
        <PlainButton tabIndex={-1} disabled={disabled} onClick={browse}>
          {browseMode === 'folder' ? <Folder size={15} aria-hidden /> : <File size={15} aria-hidden />}
          Browse
        </PlainButton>
      </div>
      {error !== null && <p className="kit-field-error">{error}</p>}
    </div>
  )
}
