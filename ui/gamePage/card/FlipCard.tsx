import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { focusHolder, focusRemember, isFocusSteered } from '../../input/focusSteering'
import { useInputScope } from '../../input/useInputScope'

interface FlipCardProps {
  front: ReactNode
  back: ReactNode
  /** Shows the back. */
  isTurned: boolean
  /** Asks for the front: Escape, or "back" on the gamepad, wherever the focus is. */
  onTurnBack: () => void
  /** The card has turned back, and nobody sees its back any more. */
  onFrontShown: () => void
}

/** A card that turns over to show its back. */
export function FlipCard({ front, back, isTurned, onTurnBack, onFrontShown }: FlipCardProps) {
  const backRef = useRef<HTMLDivElement>(null)
  const focusRestore = useRef<() => void>(undefined)
  useInputScope((action) => {
    const isHandled = action === 'back' && isTurned
    if (isHandled) onTurnBack()
    return isHandled
  })
  useLayoutEffect(() => {
    // For players without a mouse the focus moves to the back of the card.
    if (isTurned && isFocusSteered())
      backRef.current
        ?.querySelector<HTMLElement>('button:not(:disabled)')
        ?.focus({ focusVisible: true } as FocusOptions)
  }, [isTurned])
  const cardRef = useRef<HTMLDivElement>(null)
  const onFrontDrawn = useEffectEvent(onFrontShown)
  const isTurningBack = Boolean(back) && !isTurned
  useEffect(() => {
    if (!isTurningBack) return
    let isCurrent = true
    // No event tells of the end where nothing moved, as when the card is turned back at once; the front would stay inert.
    const turns = cardRef.current?.getAnimations?.() ?? []
    void Promise.allSettled(turns.map(({ finished }) => finished)).then(() => {
      if (!isCurrent) return
      onFrontDrawn()
      // The front is inert until it is drawn, so the focus can return only in the next frame.
      requestAnimationFrame(() => focusHolder() ?? focusRestore.current?.())
    })
    return () => {
      isCurrent = false
    }
  }, [isTurningBack])
  return (
    <div className="game-flip" data-focus-area>
      <div ref={cardRef} className="game-flip-card" data-turned={isTurned || undefined}>
        <div
          className="game-flip-face"
          inert={Boolean(back)}
          onClickCapture={() => {
            focusRestore.current = focusRemember()
          }}
        >
          {front}
        </div>
        {back && (
          <div ref={backRef} className="game-flip-face game-flip-back" inert={!isTurned}>
            {back}
          </div>
        )}
      </div>
    </div>
  )
}
