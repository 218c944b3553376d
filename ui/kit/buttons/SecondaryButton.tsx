/*
 * Passes its props on to KitButton under a fixed look, and `loading` to the content as well.
 */
import { ButtonContent } from './ButtonContent'
import { KitButton, type KitButtonProps } from './KitButton'

export function SecondaryButton({ children, ...button }: KitButtonProps) {
  return (
    <KitButton {...button} look="kit-button-large kit-button-secondary">
      <ButtonContent isSpinning={button.loading}>{children}</ButtonContent>
    </KitButton>
  )
}
