/*
 * Draws a large danger button whose visible label gives way to a spinner while `loading` is set.
 */
import { ButtonContent } from './ButtonContent'
import { KitButton, type KitButtonProps } from './KitButton'

export function DangerButton({ children, ...button }: KitButtonProps) {
  return (
    <KitButton {...button} look="kit-button-large kit-button-danger">
      <ButtonContent isSpinning={button.loading}>{children}</ButtonContent>
    </KitButton>
  )
}
