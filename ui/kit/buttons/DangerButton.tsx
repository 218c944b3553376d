import { Spinner } from '../Spinner'
import { KitButton, type KitButtonProps } from './KitButton'

export function DangerButton({ children, ...button }: KitButtonProps) {
  return (
    <KitButton {...button} look="kit-button-large kit-button-danger">
      {button.loading ? <Spinner size={22} /> : children}
    </KitButton>
  )
}
