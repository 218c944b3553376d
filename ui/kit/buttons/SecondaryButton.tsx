import { Spinner } from '../Spinner'
import { KitButton, type KitButtonProps } from './KitButton'

export function SecondaryButton({ children, ...button }: KitButtonProps) {
  return (
    <KitButton {...button} look="kit-button-large kit-button-secondary">
      {button.loading ? <Spinner size={22} /> : children}
    </KitButton>
  )
}
