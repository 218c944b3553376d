import type { ReactNode } from 'react'
import { EmptyState } from '../kit/EmptyState'
import { PixelPicture } from '../kit/PixelPicture'

interface BigPictureMessageProps {
  title: string
  text?: string
  /** What could not be loaded comes by itself once the service is back. */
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
