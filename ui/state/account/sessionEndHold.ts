// A session can end at any time: it expires, or the player signs out elsewhere. A screen on which he would lose something
// by that, such as a running game, holds the sign-in back until he leaves it.
const holds = new Set<object>()
let endDue: (() => void) | null = null

/** Returns what lets the session end. */
export function sessionEndHold(): () => void {
  const hold = {}
  holds.add(hold)
  return () => {
    holds.delete(hold)
    if (holds.size > 0) return
    endDue?.()
    endDue = null
  }
}

/** Runs `end` as soon as no screen holds it back. */
export function sessionEndWhenFree(end: () => void): void {
  if (holds.size > 0) endDue = end
  else end()
}
