import type { ReactNode } from 'react'
import { Spinner } from '../kit/Spinner'
import { BigPictureMessage } from './BigPictureMessage'

interface BigPictureListBodyProps {
  count: number
  isLoading: boolean
  /** Why the list, or its next page, could not be loaded. */
  error?: string | null
  emptyTitle: string
  emptyText?: string
  /** The cards. */
  children: ReactNode
}

/** What a page shows of its list: that it loads, that it failed, that it is empty, or its cards. */
export function BigPictureListBody({
  count,
  isLoading,
  error,
  emptyTitle,
  emptyText,
  children,
}: BigPictureListBodyProps) {
  if (count > 0)
    return (
      <>
        {error && (
          <p role="alert" className="bp-banner">
            {error}
          </p>
        )}
        {children}
      </>
    )
  if (isLoading) return <Spinner isLate size={48} className="flex-1" />
  if (error) return <BigPictureMessage isFailure title="This list could not be loaded" text={error} />
  return <BigPictureMessage title={emptyTitle} text={emptyText} />
}
