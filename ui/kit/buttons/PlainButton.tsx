import type { ButtonHTMLAttributes } from 'react'

interface PlainButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** "small" is for the rows of a list. */
  size?: 'small'
}

/** As wide as its content and without colour: every action of a screen but its main one. */
export const PlainButton = ({ size, className = '', ...button }: PlainButtonProps) => (
  <button type="button" data-size={size} className={`kit-button-plain ${className}`} {...button} />
)
