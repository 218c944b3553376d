/*
 * Draws one challenge set as a card whose height follows from the given width. It is memoized and
 * keeps no state, so a grid can move its highlight by passing new props to the cards concerned.
 */
import { memo } from 'react'
import type { ChallengeSet } from '../../../common/records'
import { ChallengeSetFace } from '../sets/ChallengeSetFace'
import { challengeCardHeight } from './challengeGridMetrics'

interface BigPictureChallengeSetCardProps {
  set: ChallengeSet
  isAuthor: boolean
  isHighlighted: boolean
  /** In pixels. */
  width: number
  /**
   * Without it the card has no button and does not react to the mouse itself.
   */
  onClick?: () => void
}

/** A challenge set on the television. The screen around it has the input. */
export const BigPictureChallengeSetCard = memo(function BigPictureChallengeSetCard({
  set,
  isAuthor,
  isHighlighted,
  width,
  onClick,
}: BigPictureChallengeSetCardProps) {
  // The attribute is left out when false, because React would write data-highlighted="false",
  // which a selector for the bare attribute still matches.
  return (
    <article
      className="challenge-set"
      data-highlighted={isHighlighted || undefined}
      style={{ width, height: challengeCardHeight(width) }}
    >
      <ChallengeSetFace set={set} isAuthor={isAuthor} />
      {onClick && (
        <button type="button" tabIndex={-1} className="challenge-set-open" aria-label={set.title} onClick={onClick} />
      )}
    </article>
  )
})
