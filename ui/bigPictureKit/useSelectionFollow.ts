import { type RefObject, useLayoutEffect } from 'react'
import { scrollTopFor, topWithin, useSmoothScroll } from './useSmoothScroll'

interface SelectedCard {
  /** The `data-section` of its section, whose last child holds the cards. */
  sectionId: string
  index: number
  /** Cards beside each other in its section. */
  columns: number
  /** Nothing but the head of the screen stands above its section. */
  isFirstSection: boolean
}

/** Keeps the selected card of several sections in view, together with the title above a first row. */
export function useSelectionFollow(
  bodyRef: RefObject<HTMLElement | null>,
  { sectionId, index, columns, isFirstSection }: SelectedCard,
): void {
  const scrollTo = useSmoothScroll(bodyRef)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view follows the selection, and not what has loaded.
  useLayoutEffect(() => {
    const body = bodyRef.current
    const section = body?.querySelector(`[data-section="${sectionId}"]`)
    const card = section?.lastElementChild?.children[index] as HTMLElement | undefined
    if (!body || !section || !card) return
    if (index < columns) return scrollTo(isFirstSection ? 0 : topWithin(body, section) - 16)
    const top = topWithin(body, card)
    scrollTo(scrollTopFor(body, top, top + card.offsetHeight))
  }, [sectionId, index])
}
