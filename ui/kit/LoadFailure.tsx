import type { ReactNode } from 'react'
import { ActionButton } from './buttons/ActionButton'
import { EmptyState } from './EmptyState'
import { PixelPicture } from './PixelPicture'

interface LoadFailureProps {
  title: ReactNode
  /** Why, for the player to read. */
  text?: ReactNode
  onRetry: () => void
  className?: string
}

/** In the place of what could not be loaded. */
export const LoadFailure = ({ onRetry, ...texts }: LoadFailureProps) => (
  <EmptyState
    {...texts}
    picture={<PixelPicture name="plug" />}
    action={<ActionButton onClick={() => onRetry()}>Try again</ActionButton>}
  />
)
