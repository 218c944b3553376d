// Lets gamepad and arrow keys use screens that are laid out for the mouse: they move the focus from control to control.
import { controlAhead, type Direction, isInSight } from './controlAhead'
import type { InputAction, InputDevice } from './InputBus'
import { scrollAhead } from './scrollAhead'
import { focusAreaGet } from './topLayers'

const moves: Partial<Record<InputAction, { direction: Direction; key: string }>> = {
  moveUp: { direction: 'up', key: 'ArrowUp' },
  moveDown: { direction: 'down', key: 'ArrowDown' },
  moveLeft: { direction: 'left', key: 'ArrowLeft' },
  moveRight: { direction: 'right', key: 'ArrowRight' },
}

// These controls handle arrow keys and letters themselves, the last one while the player moves an item of a list.
const KEY_WIDGETS = '[role="listbox"], [role="menu"], [aria-haspopup="listbox"], [data-held]'

const CONTROLS =
  'a[href], button, input:not([type="hidden"]), select, textarea, [role="option"], [role="combobox"], [tabindex="0"]'

/** What the kit shows in the place of something that is still loading. */
const LOADING = '.kit-spinner, .kit-skeleton, [aria-busy="true"]'
const LOAD_WAIT_MS = 5000
const SCREEN_NONE = { address: '', waitEnd: 0 }

const TEXT_FIELDS = 'textarea, [contenteditable], input:not([type="checkbox"], [type="radio"], [type="button"])'

/** The element that has the focus, if any has. */
export function focusHolder(): HTMLElement | null {
  const { activeElement } = document
  return activeElement instanceof HTMLElement && activeElement !== document.body ? activeElement : null
}

/**
 * Remembers what has the focus. The returned function gives it back, with its mark. If it has gone meanwhile, with a
 * row that a dialog has deleted, keys and gamepad go on where it was.
 */
export function focusRemember(): () => void {
  const holder = focusHolder()
  const focusVisible = holder?.matches(':focus-visible') ?? false
  const last = holderLast
  return () => {
    if (holder?.isConnected) holder.focus({ preventScroll: true, focusVisible } as FocusOptions)
    else if (holder && last) holderLast = { ...last, isMarked: isFocusSteered() }
  }
}

/** The control that lost the focus because it was disabled. The browser sends no blur event then. */
let holderDisabled: HTMLElement | null = null
/** Whether the player had reached that control with keys or gamepad. */
let isDisabledMarked = false

/**
 * Gives the focus back to a control that was disabled while it worked, and remembers where the focus was for when its
 * control is removed. Returns what ends that.
 */
export function focusWatch(): () => void {
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) {
      if (!(target instanceof HTMLElement)) continue
      if (target.matches(':disabled')) {
        if (target !== document.activeElement) continue
        holderDisabled = target
        isDisabledMarked = target.matches(':focus-visible')
      } else if (target === holderDisabled) {
        if (!focusHolder()) target.focus({ focusVisible: isDisabledMarked, preventScroll: true } as FocusOptions)
        holderDisabled = null
      }
    }
  })
  observer.observe(document.body, { subtree: true, attributeFilter: ['disabled'] })
  document.addEventListener('focusin', onFocusIn)
  document.addEventListener('pointerdown', onPointerDown)
  document.addEventListener('keydown', onKeyDown, { capture: true })
  return () => {
    observer.disconnect()
    document.removeEventListener('keydown', onKeyDown, { capture: true })
    document.removeEventListener('pointerdown', onPointerDown)
    document.removeEventListener('focusin', onFocusIn)
  }
}

function controlsShown(areas: ParentNode[]): HTMLElement[] {
  return [...new Set(areas.flatMap((area) => [...area.querySelectorAll<HTMLElement>(CONTROLS)]))].filter(
    (element) =>
      !element.matches(
        ':disabled, [aria-disabled="true"], [aria-hidden="true"], [aria-hidden="true"] *, [inert] *, [data-pointer-only]',
      ) &&
      element.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
      element.getBoundingClientRect().width > 0,
  )
}

/** Moves the focus and presses what has it, as far as the action asks for that. */
export function focusSteer(action: InputAction, device: InputDevice): boolean {
  const move = moves[action]
  if (action === 'confirm' && focusReveal()) return true
  if (device === 'keyboard') {
    // Arrows scroll the page until the Tab key or a gamepad has placed the focus.
    const holder = focusHolder()
    const isPlaced = holder ? holder.matches(':focus-visible') : isLostMarked()
    if (!move || !isPlaced || holder?.closest(KEY_WIDGETS)) return false
    return focusMove(move.direction)
  }
  // A closed list opens at every arrow key, so the arrows pass it by, and "confirm" opens it.
  const isListClosed = focusHolder()?.matches('[aria-haspopup="listbox"][aria-expanded="false"]') ?? false
  if (move) return (!isListClosed && keydownDispatch(move.key)) || focusMove(move.direction)
  return action === 'confirm' && (keydownDispatch('Enter') || focusPress())
}

/** Moves the focus to the next control in that direction, or to the screen's first one. False when there is none. */
export function focusMove(direction: Direction): boolean {
  const areas = focusAreaGet() ?? [document.body]
  const holder = focusHolder() ?? holderDisabled
  const isPlaced = holder?.isConnected && areas.some((area) => area !== holder && area.contains(holder))
  const controls = controlsShown(areas)
  const isInMain = (control: Element) => control.closest('main') !== null
  if (!isPlaced && !controls.some(isInMain) && isScreenAwaited()) return true
  const next = isPlaced
    ? controlAhead(holder, controls, direction)
    : (controlNearLost(controls) ??
      controls.find(isInMain) ??
      controls.find((control) => !control.closest('header')) ??
      controls[0])
  const isVertical = direction === 'up' || direction === 'down'
  if (isPlaced && isVertical && scrollAhead(holder, next, direction)) return true
  if (next) focusPlace(next)
  return next !== undefined
}

function focusPlace(control: HTMLElement) {
  control.focus({ focusVisible: true } as FocusOptions)
  control.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/** The screen on which an arrow was pressed before it had anything to go to. */
let screenAwaited = SCREEN_NONE

/**
 * Whether the screen is still loading and has no control yet. Its first one then gets the focus as soon as it is there,
 * unless the player goes elsewhere. A screen that takes too long leaves the arrows to the menus around it.
 */
function isScreenAwaited(): boolean {
  if (focusAreaGet() || !document.querySelector('main')?.querySelector(LOADING)) return false
  const address = window.location.href
  if (screenAwaited.address === address) return performance.now() < screenAwaited.waitEnd
  screenAwaited = { address, waitEnd: performance.now() + LOAD_WAIT_MS }
  const onFrame = () => {
    if (screenAwaited.address !== address || performance.now() > screenAwaited.waitEnd) return
    const isLeft = focusHolder() !== null || focusAreaGet() !== null || window.location.href !== address
    const [control] = isLeft ? [] : controlsShown([...document.querySelectorAll('main')])
    if (!isLeft && !control) return void requestAnimationFrame(onFrame)
    screenAwaited = SCREEN_NONE
    if (control) focusPlace(control)
  }
  requestAnimationFrame(onFrame)
  return true
}

/** Whether the player had reached the control that has lost the focus with keys or gamepad, and goes on with them. */
const isLostMarked = (): boolean => (holderDisabled?.isConnected ? isDisabledMarked : isFocusSteered())

/** The control that had the focus last, in case it goes away with a row that the player removes. */
let holderLast: { place: DOMRect; around: Element[]; isMarked: boolean; address: string } | null = null

/** Whether the player moves the focus with keys or gamepad, rather than pressing things with the mouse. */
export const isFocusSteered = (): boolean => holderLast?.isMarked ?? false

// After a press with the mouse, the arrow keys scroll again.
const onPointerDown = () => {
  isDisabledMarked = false
  screenAwaited = SCREEN_NONE
  if (holderLast) holderLast.isMarked = false
}

// A control that the mouse had pressed gets its focus ring with the first key.
const onKeyDown = () => {
  if (holderLast && focusHolder()?.matches(':focus-visible')) holderLast.isMarked = true
}

function onFocusIn({ target }: FocusEvent) {
  const around: Element[] = []
  for (let element = (target as Element).parentElement; element; element = element.parentElement) around.push(element)
  const holder = target as Element
  holderLast = {
    place: holder.getBoundingClientRect(),
    around,
    isMarked: holder.matches(':focus-visible'),
    address: window.location.href,
  }
}

/** What stands now where the focus was. Undefined when that whole screen is gone. */
function controlNearLost(controls: HTMLElement[]): HTMLElement | undefined {
  if (!holderLast) return undefined
  const { place, around, address } = holderLast
  const distance = (control: HTMLElement) => {
    const { left, top } = control.getBoundingClientRect()
    return Math.hypot(left - place.left, top - place.top)
  }
  for (const element of around.filter(({ isConnected }) => isConnected)) {
    // Once its list has loaded, a screen may have replaced every element but `main`. That is still the same screen only while
    // the address is the same.
    if (element.matches('main, body, :has(main)') && address !== window.location.href) return undefined
    const [nearest] = controls
      .filter((control) => element.contains(control))
      .sort((one, other) => distance(one) - distance(other))
    if (nearest || element.matches('main')) return nearest
  }
  return undefined
}

/**
 * Where the page has been scrolled on, as past the last control, the player does not see what he would press. Returns
 * whether the control that has the focus had to be brought back into view.
 */
function focusReveal(): boolean {
  const holder = focusHolder()
  if (!holder || isInSight(holder)) return false
  const { x, y } = holder.getBoundingClientRect()
  holder.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
  const shown = holder.getBoundingClientRect()
  return shown.x !== x || shown.y !== y
}

/** Presses the control that has the focus, as a click would. */
export function focusPress(): boolean {
  const holder = focusHolder()
  if (!holder || holder.matches(TEXT_FIELDS)) return false
  holder.click()
  return true
}

/** Sends the focused control a key press in the place of a gamepad button. Returns whether the control used it. */
export function keydownDispatch(key: string): boolean {
  let isPassedOn = false
  const onPassedOn = (event: Event) => {
    isPassedOn = !event.defaultPrevented
    // `GamepadProvider` listens on the window and would make another input action of it.
    event.stopPropagation()
  }
  document.addEventListener('keydown', onPassedOn)
  // Of the keys that stand for buttons, each has its own name as its code. Sortable lists read only the code.
  const event = new KeyboardEvent('keydown', { key, code: key, bubbles: true, cancelable: true })
  ;(focusHolder() ?? document.body).dispatchEvent(event)
  document.removeEventListener('keydown', onPassedOn)
  return !isPassedOn
}
