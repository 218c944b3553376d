import type { ComponentProps } from 'react'
import { TextButton, type TextLink } from '../../kit/ComponentKit'
import { useHistoryNavigate } from './useHistoryNavigate'

/** A link in the middle of a text to another screen, from which "back" returns to this one. */
export function ScreenLink({ to, ...props }: ComponentProps<typeof TextLink>) {
  const { navigate } = useHistoryNavigate()
  return <TextButton role="link" onClick={() => navigate(to)} {...props} />
}
