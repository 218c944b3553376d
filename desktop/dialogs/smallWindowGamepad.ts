// Small windows are controlled by keys, so this script turns gamepad buttons into key events. An arrow key that the
// page does not handle moves the focus to the nearest button in that direction.
const SCRIPT = `{
  const KEYS = { 0: 'Enter', 1: 'Escape', 12: 'ArrowUp', 13: 'ArrowDown', 14: 'ArrowLeft', 15: 'ArrowRight' }
  const WAYS = { ArrowUp: [0, -1], ArrowDown: [0, 1], ArrowLeft: [-1, 0], ArrowRight: [1, 0] }
  const startedAt = performance.now()
  const dueAt = new Map()

  const middleOf = (element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return [x + width / 2, y + height / 2]
  }

  function focusMove([wayX, wayY]) {
    const [fromX, fromY] = middleOf(document.activeElement)
    // Text fields are skipped: nobody types with a gamepad.
    const steps = [...document.querySelectorAll('button:not(:disabled)')].map((control) => {
      const [x, y] = middleOf(control)
      const ahead = (x - fromX) * wayX + (y - fromY) * wayY
      const aside = Math.abs((x - fromX) * wayY) + Math.abs((y - fromY) * wayX)
      return { control, length: ahead > 1 ? ahead + 3 * aside : Infinity }
    })
    const nearest = steps.reduce((best, step) => (step.length < best.length ? step : best), { length: Infinity })
    nearest.control?.focus({ focusVisible: true })
  }

  function press(key) {
    const target = document.activeElement
    const isFree = target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
    if (isFree && WAYS[key]) focusMove(WAYS[key])
    else if (isFree && key === 'Enter') target.click()
  }

  function keysHeld() {
    const keys = new Set()
    for (const pad of navigator.getGamepads()) {
      if (!pad) continue
      // The first two buttons confirm and go back on every pad, as in the main window. Where the browser does not know the
      // pad, its cross is a second pair of axes.
      const isKnown = pad.mapping === 'standard'
      for (const at in KEYS) if ((isKnown || at < 2) && pad.buttons[at]?.pressed) keys.add(KEYS[at])
      for (const [x, y] of [pad.axes, isKnown ? [] : pad.axes.slice(6)]) {
        if (Math.abs(x) > 0.5) keys.add(x < 0 ? 'ArrowLeft' : 'ArrowRight')
        if (Math.abs(y) > 0.5) keys.add(y < 0 ? 'ArrowUp' : 'ArrowDown')
      }
    }
    return keys
  }

  requestAnimationFrame(function onFrame(now) {
    const held = keysHeld()
    for (const key of dueAt.keys()) if (!held.has(key)) dueAt.delete(key)
    for (const key of held) {
      const isNew = !dueAt.has(key)
      // The button that opened the dialog may still be pressed, and must not answer it.
      if (isNew && (now < startedAt + 500 || !document.hasFocus())) dueAt.set(key, Infinity)
      else if (isNew || now >= dueAt.get(key)) {
        dueAt.set(key, now + (isNew ? 400 : 150))
        press(key)
      }
    }
    requestAnimationFrame(onFrame)
  })
}`

/**
 * The script polls the pads in each frame. `dueAt` holds, for each held key, the time of its next
 * press: at once, after 400 ms, then every 150 ms. Infinity silences a key until it is released,
 * for keys already held in the first 500 ms or without focus. Made-up key events trigger no
 * default action, so the script itself clicks on Enter and moves the focus, unless the page called
 * `preventDefault`. Distance aside counts triple: a button 40px ahead and 10px aside scores 70 and
 * beats one 80px straight ahead. With no button ahead, the focus stays.
 */
export const SMALL_WINDOW_GAMEPAD = `<script>${SCRIPT}</script>`
