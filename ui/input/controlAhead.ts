// Where arrow keys and gamepad move the focus to.

export type Direction = 'up' | 'down' | 'left' | 'right'

type Box = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>

interface Candidate {
  control: HTMLElement
  box: Box
  /** From the edge of the control that has the focus, in the direction of the step. */
  distance: number
  /** To the side of it; 0 where one stands before the other. */
  sideGap: number
  sideShift: number
  areasLeft: number
}

/**
 * Areas of a window, and those that a screen marks. An arrow key leaves an area only when no control in it lies ahead,
 * and only for an area that lies ahead as a whole.
 */
const AREAS = 'table, nav, aside, header, main, [data-focus-area]'

/** The next control in that direction: up and down in the nearest row, left and right in the same row if there is one. */
export function controlAhead(from: HTMLElement, controls: HTMLElement[], direction: Direction) {
  const fromBox = from.getBoundingClientRect()
  const candidates = controls.flatMap((control): Candidate[] => {
    if (control === from) return []
    const step = stepGet(fromBox, control.getBoundingClientRect(), direction)
    return step ? [{ ...step, control, areasLeft: areasLeftGet(from, control).length }] : []
  })
  const isReachable = ({ control }: Candidate) => isInSight(control, from) && isAreaAhead(from, control, direction)

  if (direction === 'left' || direction === 'right') {
    const length = ({ distance, sideGap, sideShift }: Candidate) => distance + 3 * sideGap + sideShift / 100
    return candidates
      .sort(
        (one, other) =>
          Number(one.sideGap > 0) - Number(other.sideGap > 0) ||
          one.areasLeft - other.areasLeft ||
          length(one) - length(other),
      )
      .find(isReachable)?.control
  }
  candidates.sort((one, other) => one.areasLeft - other.areasLeft || one.distance - other.distance)
  const nearest = candidates.find(isReachable)
  if (!nearest) return undefined
  return candidates
    .filter(({ areasLeft, box }) => areasLeft === nearest.areasLeft && !stepGet(nearest.box, box, direction))
    .sort((one, other) => one.sideGap - other.sideGap || one.sideShift - other.sideShift)
    .find(isReachable)?.control
}

/** How the one box lies to the other; null when it does not lie ahead. */
function stepGet(from: Box, to: Box, direction: Direction) {
  const [start, end, sideStart, sideEnd] =
    direction === 'up' || direction === 'down'
      ? (['top', 'bottom', 'left', 'right'] as const)
      : (['left', 'right', 'top', 'bottom'] as const)
  const isForward = direction === 'down' || direction === 'right'
  const middleAhead = (to[start] + to[end] - from[start] - from[end]) * (isForward ? 1 : -1)
  const gap = isForward ? to[start] - from[end] : from[start] - to[end]
  // Boxes may touch or overlap by a border, but what mostly lies beside is no step ahead.
  if (middleAhead <= 0 || gap < -Math.min(from[end] - from[start], to[end] - to[start]) / 2) return null
  return {
    box: to,
    distance: Math.max(0, gap),
    sideGap: Math.max(0, to[sideStart] - from[sideEnd], from[sideStart] - to[sideEnd]),
    sideShift: Math.abs(to[sideStart] + to[sideEnd] - from[sideStart] - from[sideEnd]) / 2,
  }
}

/** The areas around one element that the other one is not in, from the inside out. */
function areasLeftGet(from: Element, to: Element): Element[] {
  const areas: Element[] = []
  for (let area = from.closest(AREAS); area && !area.contains(to); area = area.parentElement?.closest(AREAS) ?? null)
    areas.push(area)
  return areas
}

/** Keeps an arrow to the right in a page from reaching the window's buttons above it. */
function isAreaAhead(from: Element, to: Element, direction: Direction): boolean {
  const [areaFrom, areaTo] = [areasLeftGet(from, to).at(-1), areasLeftGet(to, from).at(-1)]
  if (!areaFrom && !areaTo) return true
  return stepGet(boxSeen(areaFrom ?? from), boxSeen(areaTo ?? to), direction) !== null
}

/** Whether the control is visible in the areas that scroll it, except for those around `from`. */
export function isInSight(control: Element, from?: Element): boolean {
  const { left, right, top, bottom } = control.getBoundingClientRect()
  const [x, y] = [(left + right) / 2, (top + bottom) / 2]
  return clippersGet(control)
    .filter((clipper) => !(from && clipper.contains(from)))
    .every((clipper) => {
      const box = clipper.getBoundingClientRect()
      return x >= box.left && x <= box.right && y >= box.top && y <= box.bottom
    })
}

/** The visible part of an element that stands in areas which scroll. */
function boxSeen(element: Element): Box {
  return clippersGet(element)
    .map((clipper): Box => clipper.getBoundingClientRect())
    .reduce<Box>(
      (seen, clip) => ({
        left: Math.max(seen.left, clip.left),
        right: Math.min(seen.right, clip.right),
        top: Math.max(seen.top, clip.top),
        bottom: Math.min(seen.bottom, clip.bottom),
      }),
      element.getBoundingClientRect(),
    )
}

function clippersGet(element: Element): Element[] {
  const clippers: Element[] = []
  for (let around = element.parentElement; around && around !== document.body; around = around.parentElement)
    if (/auto|scroll|hidden|clip/.test(getComputedStyle(around).overflow)) clippers.push(around)
  return clippers
}
