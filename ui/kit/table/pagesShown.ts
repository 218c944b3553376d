const BUTTONS_BEFORE = 5
const BUTTONS_AFTER = 4
const BUTTONS = BUTTONS_BEFORE + 1 + BUTTONS_AFTER

/** The page numbers that the pagination offers: ten around the current one, fewer when there are fewer. */
export function pagesShown(page: number, pageCount: number): number[] {
  const isNearStart = page <= BUTTONS_BEFORE
  const isNearEnd = page + BUTTONS_AFTER >= pageCount
  const last = Math.min(pageCount, isNearStart ? BUTTONS : page + BUTTONS_AFTER)
  const first = isNearStart ? 1 : Math.max(1, isNearEnd ? pageCount - BUTTONS + 1 : page - BUTTONS_BEFORE)
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, at) => first + at)
}
