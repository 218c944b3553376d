// The focus moves from control to control. Where rows or texts without any control lie between two, they are scrolled
// into view first, so that the player can read them.
import { scrollBehaviorGet } from '../kit/isMotionReduced'

const STEP_OF_HEIGHT = 0.6

/** Scrolls what lies on the way from one control to the next, or around the last one. False when all of it was seen. */
export function scrollAhead(from: HTMLElement, to: HTMLElement | undefined, direction: 'up' | 'down'): boolean {
  const area = areaAbove(from, to, direction) ?? (to && areaAbove(between(from, to), to, direction))
  area?.scrollBy({
    top: area.clientHeight * STEP_OF_HEIGHT * (direction === 'down' ? 1 : -1),
    behavior: scrollBehaviorGet(),
  })
  return Boolean(area)
}

/** The nearest area around the element that can be scrolled that way, unless the next control lies in it, too. */
function areaAbove(element: Element | null, to: HTMLElement | undefined, direction: 'up' | 'down'): Element | null {
  for (let area = element; area && !(to && area.contains(to)); area = area.parentElement) {
    const room = direction === 'up' ? area.scrollTop : area.scrollHeight - area.clientHeight - area.scrollTop
    if (room > 1 && /auto|scroll/.test(getComputedStyle(area).overflowY)) return area
  }
  return null
}

/** The element that is drawn half-way between two controls. */
function between(from: HTMLElement, to: HTMLElement): Element | null {
  const [one, other] = [from.getBoundingClientRect(), to.getBoundingClientRect()]
  const [upper, lower] = one.top < other.top ? [one, other] : [other, one]
  return document.elementFromPoint(other.left + other.width / 2, (upper.bottom + lower.top) / 2)
}
