import { KitButton, type KitButtonProps } from './KitButton'

/** As wide as its icon and label, which stay while it loads. */
export function ActionButton(button: KitButtonProps) {
  return <KitButton {...button} look="kit-button-action" isMainAction />
}
