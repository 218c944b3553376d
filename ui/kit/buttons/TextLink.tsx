import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'

interface TextButtonProps {
  role?: 'link'
  title?: string
  className?: string
  disabled?: boolean
  onClick: () => void
  children: ReactNode
}

/** Something to do in the middle of a text. */
export const TextButton = ({ className = '', ...props }: TextButtonProps) => (
  <button type="button" className={`kit-text-button ${className}`} {...props} />
)

interface TextLinkProps {
  to: string
  className?: string
  children: ReactNode
}

/** A way to another screen. A real link would have the browser show its address in the corner of the window. */
export function TextLink({ to, ...props }: TextLinkProps) {
  const navigate = useNavigate()
  return <TextButton role="link" onClick={() => navigate(to)} {...props} />
}
