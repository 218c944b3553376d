const ALL_PAGES_MAX = 7

/** The page numbers to choose from: all of a few, else the first, the last and those around the current one. */
export function searchPageNumbers(current: number, pages: number): number[] {
  const all = Array.from({ length: pages }, (_, at) => at + 1)
  if (pages <= ALL_PAGES_MAX) return all
  return all.filter((page) => page === 1 || page === pages || Math.abs(page - current) <= 1)
}
