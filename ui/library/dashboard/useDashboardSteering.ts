import type { RefObject } from 'react'
import { controlAhead, type Direction } from '../../input/controlAhead'
import { focusHolder } from '../../input/focusSteering'
import type { InputAction } from '../../input/InputBus'
import { useInputScope } from '../../input/useInputScope'
import { scrollBehaviorGet } from '../../kit/isMotionReduced'

const directions: Partial<Record<InputAction, Direction>> = { moveUp: 'up', moveDown: 'down', moveRight: 'right' }

const VIEW_ALL = '[data-view-all]'

/**
 * Up and down lead from row to row and pass by the buttons beside their headings, which are reached to the right of a
 * row's last card. The menu key opens the menu of the card that has the focus.
 */
export function useDashboardSteering(ref: RefObject<HTMLElement | null>): void {
  useInputScope((action, device) => {
    const holder = focusHolder()
    if (!holder || !ref.current?.contains(holder)) return false
    if (action === 'menu') return press(holder.closest('.cover-card')?.querySelector('.cover-overlay button'))

    const direction = directions[action]
    // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
    if (!direction || (device === 'keyboard' && !holder.matches(':focus-visible'))) return false
    const cards = [...ref.current.querySelectorAll('button')].filter(
      (card) => !card.matches(`:disabled, ${VIEW_ALL}, [data-pointer-only], .cover-overlay *`),
    )
    if (direction !== 'right') return focusMove(controlAhead(holder, cards, direction))
    const row = cards.filter((card) => isBeside(card, holder))
    return !controlAhead(holder, row, 'right') && focusMove(viewAllFind(holder, ref.current))
  })
}

/** The button beside the heading of the section that a card stands in. */
function viewAllFind(card: Element, dashboard: Element): HTMLElement | null {
  for (let area = card.parentElement; area && area !== dashboard; area = area.parentElement) {
    const viewAll = area.querySelector<HTMLElement>(VIEW_ALL)
    if (viewAll) return viewAll
  }
  return null
}

function isBeside(one: Element, other: Element): boolean {
  const [a, b] = [one.getBoundingClientRect(), other.getBoundingClientRect()]
  return a.top < b.bottom && b.top < a.bottom
}

function press(control: HTMLElement | null | undefined): boolean {
  control?.click()
  return Boolean(control)
}

function focusMove(control: HTMLElement | null | undefined): boolean {
  control?.focus({ focusVisible: true, preventScroll: true } as FocusOptions)
  control?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: scrollBehaviorGet() })
  return Boolean(control)
}
