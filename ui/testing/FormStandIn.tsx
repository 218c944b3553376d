import type { ReactNode } from 'react'
import { type FieldValues, FormProvider, type UseFormReturn, useForm } from 'react-hook-form'
import { GamepadProvider } from '../input/GamepadProvider'

interface FormStandInProps {
  /** Receives the form, for a look at its values. */
  formRef?: { current?: UseFormReturn<FieldValues> }
  onSubmit?: (values: FieldValues) => void
  children: ReactNode
}

/** A form around the fields under test, with a button "Submit". */
export function FormStandIn({ formRef, onSubmit = () => undefined, children }: FormStandInProps) {
  const form = useForm<FieldValues>()
  // react-hook-form tracks these only once they have been read.
  void form.formState.isDirty
  void form.formState.dirtyFields
  if (formRef) formRef.current = form
  return (
    <GamepadProvider>
      <FormProvider {...form}>
        <form onSubmit={form.handleSubmit(onSubmit)}>
          {children}
          <button type="submit">Submit</button>
        </form>
      </FormProvider>
    </GamepadProvider>
  )
}
