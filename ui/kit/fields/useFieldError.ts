import { useFormContext } from 'react-hook-form'
import { pathValueGet } from './pathValueGet'

/** The text of a form field's error, or null while there is none. */
export function useFieldError(name: string, fallback = 'Required'): string | null {
  const { errors } = useFormContext().formState
  return fieldErrorText(pathValueGet(name, errors), fallback)
}

export function fieldErrorText(error: unknown, fallback: string): string | null {
  if (!error) return null
  return (error as { message?: string }).message || fallback
}
