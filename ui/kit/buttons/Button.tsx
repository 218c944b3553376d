import { ButtonContent } from './ButtonContent'
import { KitButton, type KitButtonProps } from './KitButton'

interface ButtonProps extends KitButtonProps {
  /** In "progress" the label stays while loading, for a caller that tells the progress in it. */
  loadingMode?: 'spinner' | 'progress'
}

export function Button({ loadingMode = 'spinner', children, ...button }: ButtonProps) {
  return (
    <KitButton {...button} look={`kit-button kit-button-${loadingMode}`}>
      <ButtonContent isSpinning={button.loading && loadingMode === 'spinner'} spinnerClassName="text-white">
        {children}
      </ButtonContent>
    </KitButton>
  )
}
