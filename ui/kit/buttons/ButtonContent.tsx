import type { ReactNode } from 'react'
import { Spinner } from '../Spinner'

interface ButtonContentProps {
  isSpinning?: boolean
  spinnerClassName?: string
  children?: ReactNode
}

/** The label of a button. While a spinner stands in its place, screen readers still read it. */
export const ButtonContent = ({ isSpinning = false, spinnerClassName, children }: ButtonContentProps) =>
  isSpinning ? (
    <>
      <Spinner size={22} className={spinnerClassName} />
      <span className="sr-only">{children}</span>
    </>
  ) : (
    children
  )
