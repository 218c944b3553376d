/**
 * Rates how alike two titles are by the pairs of neighbouring letters they have in common.
 */
const pairsOf = (text: string) =>
  Array.from({ length: Math.max(0, text.length - 1) }, (_, at) => text.slice(at, at + 2))

/** From 0 to 100: how many neighbouring letters two adjusted titles share. */
export function titleSimilarity(a: string, b: string): number {
  if (a === b) return a ? 100 : 0
  const left = pairsOf(b)
  let shared = 0
  for (const pair of pairsOf(a)) {
    const at = left.indexOf(pair)
    if (at < 0) continue
    // Each pair is used up once matched, so repeated letters cannot count twice.
    left.splice(at, 1)
    shared++
  }
  // "mario" and "maria" share 3 of 4 pairs each: 200 * 3 / 8 = 75.
  return Math.round((200 * shared) / Math.max(1, a.length + b.length - 2))
}
