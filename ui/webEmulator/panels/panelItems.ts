// The buttons of a panel that keys and gamepad go through, marked with `data-item`. The one that the player stands on has
// the page's focus, and so the game gets none of the keys.
const itemsOf = (list: HTMLElement | null) => [...(list?.querySelectorAll<HTMLElement>('[data-item]') ?? [])]

export function itemFocus(item: HTMLElement | null | undefined, behavior: ScrollBehavior = 'instant') {
  item?.focus({ preventScroll: true })
  item?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior })
}

/** Moves the focus by so many buttons, and not beyond the ends. */
export function itemStep(list: HTMLElement | null, step: number) {
  const items = itemsOf(list)
  const at = items.indexOf(document.activeElement as HTMLElement)
  itemFocus(items[Math.min(items.length - 1, Math.max(0, at + step))], 'smooth')
}

/** How many rows of a list can be seen at once. */
export function itemsPerPage(list: HTMLElement | null): number {
  const [row] = itemsOf(list)
  if (!list || !row?.offsetHeight) return 8
  const gap = Number.parseFloat(getComputedStyle(list).rowGap) || 0
  return Math.max(1, Math.floor((list.clientHeight + gap) / (row.offsetHeight + gap)))
}
