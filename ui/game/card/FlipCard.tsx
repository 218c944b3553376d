import type { ReactNode } from 'react'

interface FlipCardProps {
  front: ReactNode
  back: ReactNode
  /** Shows the back. */
  isTurned: boolean
  /** The card has turned back, and nobody sees its back any more. */
  onFrontShown: () => void
}

/** A card that turns over to show its back. */
export const FlipCard = ({ front, back, isTurned, onFrontShown }: FlipCardProps) => (
  <div className="game-flip">
    <div
      className="game-flip-card"
      data-turned={isTurned || undefined}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget && !isTurned) onFrontShown()
      }}
    >
      <div className="game-flip-face" inert={Boolean(back)}>
        {front}
      </div>
      {back && (
        <div className="game-flip-face game-flip-back" inert={!isTurned}>
          {back}
        </div>
      )}
    </div>
  </div>
)
