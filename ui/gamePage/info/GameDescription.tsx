/*
 * Shows a text in a box and offers a toggle when some of it is cut off. The hook measures the box
 * after layout and at each resize, and its answer drives both the fade and the button.
 */
import { ChevronDown, ChevronUp } from 'lucide-react'
import { type RefObject, useLayoutEffect, useRef, useState } from 'react'

/** What the game is about, in the height that is free; the rest on demand. */
export function GameDescription({ text }: { text: string | null }) {
  // Also keeps the button in place: an expanded box may overflow no longer, yet the reader must be
  // able to fold it again.
  const [isExpanded, setIsExpanded] = useState(false)
  const ref = useRef<HTMLDivElement>(null)
  const isOverflowing = useIsOverflowing(ref, text)
  if (!text) return null
  const Chevron = isExpanded ? ChevronUp : ChevronDown
  return (
    <>
      <div
        ref={ref}
        className="game-description"
        data-expanded={isExpanded || undefined}
        data-fading={(isOverflowing && !isExpanded) || undefined}
      >
        {text}
      </div>
      {(isExpanded || isOverflowing) && (
        <button type="button" className="game-description-toggle" onClick={() => setIsExpanded(!isExpanded)}>
          {isExpanded ? 'Read less' : 'Read more'} <Chevron size={14} aria-hidden />
        </button>
      )}
    </>
  )
}

function useIsOverflowing(ref: RefObject<HTMLElement | null>, text: string | null): boolean {
  const [isOverflowing, setIsOverflowing] = useState(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text in a box of the same size is no resize.
  useLayoutEffect(() => {
    const box = ref.current
    if (!box) return
    // One pixel is allowed for rounding: 201 against 200 is no overflow, 202 is.
    const measure = () => setIsOverflowing(box.scrollHeight - box.clientHeight > 1)
    // Runs before the browser paints, so the button does not turn up a frame late.
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(box)
    return () => observer.disconnect()
  }, [ref, text])
  return isOverflowing
}
