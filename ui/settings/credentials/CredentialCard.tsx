import { Pencil, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { IconButton } from '../../kit/buttons/IconButton'
import { Button, FormTextInput, PlainButton } from '../../kit/ComponentKit'
import { useBusyAction } from '../../state/loader/useBusyAction'
import { SettingsBox } from '../SettingsBox'
import { credentialMask } from './credentialMask'

interface CredentialField<Name extends string> {
  name: Name
  label: string
}

interface CredentialCardProps<Name extends string> {
  /** A short name of the service, for the buttons. */
  service: string
  title: string
  text: string
  /** The user name or client id, and the password or key. */
  fields: [CredentialField<Name>, CredentialField<Name>]
  stored?: Record<Name, string>
  /** Returns why the credentials were refused, or null. */
  onSave: (values: Record<Name, string>) => Promise<string | null>
  onRemove: () => Promise<void>
}

/** The player's credentials for one external service: masked when they are stored, otherwise a form. */
export function CredentialCard<Name extends string>({
  service,
  title,
  text,
  fields,
  stored,
  onSave,
  onRemove,
}: CredentialCardProps<Name>) {
  const [isEditing, setIsEditing] = useState(false)
  const [isRemoving, run] = useBusyAction()
  return (
    <SettingsBox
      title={title}
      text={text}
      status={
        stored &&
        !isEditing && (
          <span className="-my-1.5 flex gap-1">
            <IconButton label={`Edit ${service}`} disabled={isRemoving} onClick={() => setIsEditing(true)}>
              <Pencil size={15} />
            </IconButton>
            <IconButton label={`Remove ${service}`} disabled={isRemoving} onClick={() => run(onRemove)}>
              <Trash2 size={15} />
            </IconButton>
          </span>
        )
      }
    >
      {stored && !isEditing ? (
        <dl className="mt-4 grid grid-cols-[auto_minmax(0,1fr)] gap-x-4 gap-y-1.5 text-compact">
          {fields.map(({ name, label }) => (
            <div key={name} className="contents">
              <dt className="text-steel">{label}:</dt>
              <dd className="break-all font-mono text-bright">{credentialMask(stored[name] ?? '')}</dd>
            </div>
          ))}
        </dl>
      ) : (
        <CredentialForm
          fields={fields}
          saveLabel={`Save ${service}`}
          onSave={async (values) => {
            const error = await onSave(values)
            if (error === null) setIsEditing(false)
            return error
          }}
          onCancel={stored && (() => setIsEditing(false))}
        />
      )}
    </SettingsBox>
  )
}

interface CredentialFormProps<Name extends string> extends Pick<CredentialCardProps<Name>, 'fields' | 'onSave'> {
  saveLabel: string
  onCancel?: () => void
}

/** Always starts empty, so that stored credentials are never shown. */
function CredentialForm<Name extends string>({ fields, saveLabel, onSave, onCancel }: CredentialFormProps<Name>) {
  const [error, setError] = useState<string | null>(null)
  const form = useForm<Record<string, string>>({ defaultValues: { [fields[0].name]: '', [fields[1].name]: '' } })
  const { isSubmitting } = form.formState
  const { setFocus } = form
  const isEditing = onCancel !== undefined
  const [{ name: firstName }] = fields
  useEffect(() => {
    if (isEditing) setFocus(firstName)
  }, [isEditing, setFocus, firstName])
  const values = Object.fromEntries(fields.map(({ name }) => [name, (form.watch(name) ?? '').trim()])) as Record<
    Name,
    string
  >
  const save = form.handleSubmit(async () => {
    setError(null)
    setError(await onSave(values))
  })
  return (
    <FormProvider {...form}>
      <form noValidate autoComplete="off" className="mt-4" onSubmit={save}>
        <div className="grid gap-4 sm:grid-cols-2">
          {fields.map(({ name, label }, index) => (
            <FormTextInput key={name} name={name} label={label} type={index === 0 ? 'text' : 'password'} />
          ))}
        </div>
        {error !== null && (
          <p role="alert" className="mt-3 text-compact text-red-400">
            {error}
          </p>
        )}
        <div className="mt-4 flex items-center gap-3">
          <Button
            type="submit"
            loading={isSubmitting}
            disabled={fields.some(({ name }) => !values[name])}
            className="max-w-60"
          >
            {saveLabel}
          </Button>
          {onCancel && (
            <PlainButton disabled={isSubmitting} onClick={onCancel}>
              Cancel
            </PlainButton>
          )}
        </div>
      </form>
    </FormProvider>
  )
}
