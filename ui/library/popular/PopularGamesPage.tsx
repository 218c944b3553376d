/*
 * Gives the page variant of the popular games a full-height scroller of its own, tied to
 * useScrollerPlace by ref.
 */
import { useScrollerPlace } from '../../state/navigation/useScrollerPlace'
import { PopularGamesBySystem } from './PopularGamesBySystem'

/** The most popular games of every system. */
export function PopularGamesPage() {
  const { ref } = useScrollerPlace()
  return (
    <div ref={ref} className="h-full overflow-y-auto px-6 pt-6 pb-12">
      <PopularGamesBySystem variant="page" />
    </div>
  )
}
