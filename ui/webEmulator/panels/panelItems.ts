// Moves the focus through the buttons of a panel, which are marked with `data-item`. The focused button gets the keys,
// and the game does not.
const itemsOf = (list: HTMLElement | null) => [...(list?.querySelectorAll<HTMLElement>('[data-item]') ?? [])]

export function itemFocus(item: HTMLElement | null | undefined, behavior: ScrollBehavior = 'instant') {
  item?.focus({ preventScroll: true })
  item?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior })
}

/** Moves the focus by this many buttons, up to the first or last one. */
export function itemStep(list: HTMLElement | null, step: number) {
  const items = itemsOf(list)
  const at = items.indexOf(document.activeElement as HTMLElement)
  itemFocus(items[Math.min(items.length - 1, Math.max(0, at + step))], 'smooth')
}

/** The number of rows that are visible at once. */
export function itemsPerPage(list: HTMLElement | null): number {
  const [row] = itemsOf(list)
  if (!list || !row?.offsetHeight) return 8
  const gap = Number.parseFloat(getComputedStyle(list).rowGap) || 0
  return Math.max(1, Math.floor((list.clientHeight + gap) / (row.offsetHeight + gap)))
}
