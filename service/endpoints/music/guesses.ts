import { titleAdjust } from '../../../common/library/titleAdjust'

/** How many letters must be put in, taken out or replaced to make one text of the other. */
function distance(a: string, b: string): number {
  let row = Array.from({ length: b.length + 1 }, (_, index) => index)
  for (let i = 1; i <= a.length; i++) {
    const next = [i]
    for (let j = 1; j <= b.length; j++)
      next.push(Math.min(row[j]! + 1, next[j - 1]! + 1, row[j - 1]! + (a[i - 1] === b[j - 1] ? 0 : 1)))
    row = next
  }
  return row[b.length]!
}

const RIGHT_FROM_PERCENT = 80

/**
 * Small slips of spelling are forgiven, a wrong number never: "Part 2" is another game than "Part 3". Nothing is rounded:
 * that is left to those who show it.
 */
export function guessJudge(guess: string, title: string): { correct: boolean; matchPercent: number } {
  const [given, wanted] = [titleAdjust(guess.slice(0, 200)), titleAdjust(title)]
  const longest = Math.max(given.length, wanted.length)
  if (!given || !longest) return { correct: false, matchPercent: 0 }
  const matchPercent = 100 * (1 - distance(given, wanted) / longest)
  const digits = (text: string) => text.replace(/\D/g, '')
  return { correct: matchPercent >= RIGHT_FROM_PERCENT && digits(given) === digits(wanted), matchPercent }
}
