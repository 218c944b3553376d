import type { ReactNode } from 'react'
import { EmptyState } from '../kit/EmptyState'
import { PixelPicture } from '../kit/PixelPicture'

interface BigPictureMessageProps {
  title: string
  text?: string
  /** For a failed load. There is no button to try again: screens load by themselves once the service is back. */
  isFailure?: boolean
  picture?: ReactNode
  action?: ReactNode
}

/** In the place of a list that is empty or could not be loaded. */
export const BigPictureMessage = ({ isFailure = false, picture, ...texts }: BigPictureMessageProps) => (
  <div className="bp-message" role={isFailure ? 'alert' : undefined} data-failure={isFailure || undefined}>
    <EmptyState {...texts} picture={picture ?? (isFailure && <PixelPicture name="plug" />)} />
  </div>
)
