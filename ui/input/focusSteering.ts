// Screens that are laid out for the mouse are driven without one by moving the focus from control to control.
import type { InputAction, InputDevice } from './InputBus'
import { scrollAhead } from './scrollAhead'
import { focusAreaGet } from './topLayers'

export type Direction = 'up' | 'down' | 'left' | 'right'

const moves: Partial<Record<InputAction, { direction: Direction; key: string }>> = {
  moveUp: { direction: 'up', key: 'ArrowUp' },
  moveDown: { direction: 'down', key: 'ArrowDown' },
  moveLeft: { direction: 'left', key: 'ArrowLeft' },
  moveRight: { direction: 'right', key: 'ArrowRight' },
}

// They have a use of their own for arrows and letters.
const KEY_WIDGETS = '[role="listbox"], [role="menu"], [aria-haspopup="listbox"]'

const isVertical = (direction: Direction) => direction === 'up' || direction === 'down'

type Box = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

const CONTROLS =
  'a[href], button, input:not([type="hidden"]), select, textarea, [role="option"], [role="combobox"], [tabindex="0"]'

const TEXT_FIELDS = 'textarea, [contenteditable], input:not([type="checkbox"], [type="radio"], [type="button"])'

// A step straight ahead goes before a shorter one to the side.
const SIDE_WEIGHT = 3

// Longer than any window is wide: left and right leave a row, up and down a table, only when nothing in it lies ahead.
const LEFT_LENGTH = 100_000

/** How far `to` lies from `from` in that direction; infinite when it does not lie there. */
export function stepLength(from: Box, to: Box, direction: Direction): number {
  const [start, end, sideStart, sideEnd] = isVertical(direction)
    ? (['top', 'bottom', 'left', 'right'] as const)
    : (['left', 'right', 'top', 'bottom'] as const)
  const isForward = direction === 'down' || direction === 'right'
  const middleAhead = (to[start] + to[end] - from[start] - from[end]) * (isForward ? 1 : -1)
  const gap = isForward ? to[start] - from[end] : from[start] - to[end]
  // Boxes may touch or overlap by a border, but what mostly lies beside is no step ahead.
  if (middleAhead <= 0 || gap < -Math.min(from[end] - from[start], to[end] - to[start]) / 2)
    return Number.POSITIVE_INFINITY
  const sideGap = Math.max(0, to[sideStart] - from[sideEnd], from[sideStart] - to[sideEnd])
  const sideShift = Math.abs(to[sideStart] + to[sideEnd] - from[sideStart] - from[sideEnd]) / 2
  const rowLength = isVertical(direction) || sideGap === 0 ? 0 : LEFT_LENGTH
  return Math.max(0, gap) + SIDE_WEIGHT * sideGap + sideShift / 100 + rowLength
}

/** The element that has the focus, if any has. */
export function focusHolder(): HTMLElement | null {
  const { activeElement } = document
  return activeElement instanceof HTMLElement && activeElement !== document.body ? activeElement : null
}

/** Lost the focus by being disabled, of which the browser tells nobody. */
let holderDisabled: HTMLElement | null = null

/** A control that is disabled while it works gets the focus back afterwards. Answers what ends that. */
export function focusRestoreAfterDisabled(): () => void {
  let isMarked = false
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) {
      if (!(target instanceof HTMLElement)) continue
      if (target.matches(':disabled')) {
        if (target !== document.activeElement) continue
        holderDisabled = target
        isMarked = target.matches(':focus-visible')
      } else if (target === holderDisabled) {
        if (!focusHolder()) target.focus({ focusVisible: isMarked, preventScroll: true } as FocusOptions)
        holderDisabled = null
      }
    }
  })
  observer.observe(document.body, { subtree: true, attributeFilter: ['disabled'] })
  return () => observer.disconnect()
}

function controlsShown(areas: ParentNode[]): HTMLElement[] {
  return [...new Set(areas.flatMap((area) => [...area.querySelectorAll<HTMLElement>(CONTROLS)]))].filter(
    (element) =>
      !element.matches(':disabled, [aria-disabled="true"], [aria-hidden="true"], [aria-hidden="true"] *') &&
      element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      element.getBoundingClientRect().width > 0,
  )
}

/** Moves the focus and presses what has it, as far as the action asks for that. */
export function focusSteer(action: InputAction, device: InputDevice): boolean {
  const move = moves[action]
  if (device === 'keyboard') {
    // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
    const holder = focusHolder()
    if (!move || !holder?.matches(':focus-visible') || holder.closest(KEY_WIDGETS)) return false
    return focusMove(move.direction)
  }
  if (move) return keydownDispatch(move.key) || focusMove(move.direction)
  return action === 'confirm' && (keydownDispatch('Enter') || focusPress())
}

/** Moves the focus to the next control in that direction, or to the screen's first one. False when there is none. */
export function focusMove(direction: Direction): boolean {
  const areas = focusAreaGet() ?? [document.body]
  const holder = focusHolder() ?? holderDisabled
  const isPlaced = holder?.isConnected && areas.some((area) => area !== holder && area.contains(holder))
  const controls = controlsShown(areas)
  const next = isPlaced
    ? nearest(holder, controls, direction)
    : (controls.find((control) => control.closest('main')) ?? controls[0])
  if (isPlaced && isVertical(direction) && scrollAhead(holder, next, direction)) return true
  next?.focus({ focusVisible: true } as FocusOptions)
  next?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
  return next !== undefined
}

function nearest(from: HTMLElement, controls: HTMLElement[], direction: Direction): HTMLElement | undefined {
  const box = from.getBoundingClientRect()
  const header = from.closest('header')
  const table = isVertical(direction) && from.closest('tbody')
  const menu = from.closest('aside')
  let found: HTMLElement | undefined
  let foundLength = Number.POSITIVE_INFINITY
  for (const control of controls) {
    if (control === from) continue
    const tableLength = table && !table.contains(control) ? LEFT_LENGTH : 0
    const length = stepLength(box, control.getBoundingClientRect(), direction) + tableLength
    // Nobody who goes right in a page means the button that closes the window above it.
    if (!isVertical(direction) && length >= LEFT_LENGTH && control.closest('header') !== header) continue
    // Nor does who goes down at the end of a page mean the longer menu beside it.
    const isBesidePage = !header && !control.closest('header') && control.closest('aside') !== menu
    if (isVertical(direction) && isBesidePage) continue
    if (length < foundLength) {
      found = control
      foundLength = length
    }
  }
  return found
}

/** Presses the control that has the focus, as a click would. */
export function focusPress(): boolean {
  const holder = focusHolder()
  if (!holder || holder.matches(TEXT_FIELDS)) return false
  holder.click()
  return true
}

/** Lists and other controls that know keys know the gamepad by them. Answers whether one had a use for the key. */
export function keydownDispatch(key: string): boolean {
  let isPassedOn = false
  const onPassedOn = (event: Event) => {
    isPassedOn = !event.defaultPrevented
    // It comes from an action and must not become one once more.
    event.stopPropagation()
  }
  document.addEventListener('keydown', onPassedOn)
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  ;(focusHolder() ?? document.body).dispatchEvent(event)
  document.removeEventListener('keydown', onPassedOn)
  return !isPassedOn
}
