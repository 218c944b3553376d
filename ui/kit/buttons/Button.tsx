import { Spinner } from '../Spinner'
import { KitButton, type KitButtonProps } from './KitButton'

interface ButtonProps extends KitButtonProps {
  /** In "progress" the label stays while loading, for a caller that tells the progress in it. */
  loadingMode?: 'spinner' | 'progress'
}

export function Button({ loadingMode = 'spinner', children, ...button }: ButtonProps) {
  const isSpinning = button.loading && loadingMode === 'spinner'
  return (
    <KitButton {...button} look={`kit-button kit-button-${loadingMode}`}>
      {isSpinning ? <Spinner size={22} className="text-white" /> : children}
    </KitButton>
  )
}
