import { type FuzzyHit, type FuzzyRow, TitleFuzzyIndex } from './TitleFuzzyIndex'
import { titleNumbersGet } from './titleNumbersGet'

/** With these values, a text that begins more than 60 characters into a title is not found. */
export const PC_FUZZY_CONFIG = { threshold: 0.6, distance: 100 }

export const buildTitleCompareFuzzyIndex = <Row extends FuzzyRow>(rows: Row[]) =>
  new TitleFuzzyIndex(rows, PC_FUZZY_CONFIG)

/** Only the same text gets 100. A title that goes on beyond the wanted text gets less: it may be a sequel. */
export function fuzzyScoreToPercent(score: number, wanted: string, found: string): number {
  const likeness = Math.round((1 - score) * 100)
  const percent = found !== wanted && likeness === 100 ? 99 : likeness
  return found.length > wanted.length ? Math.round(percent * Math.sqrt(wanted.length / found.length)) : percent
}

/** The hits of a fuzzy search with their percents, in the order of the search. */
export const fuzzyMatchesGet = <Row extends FuzzyRow>(
  index: TitleFuzzyIndex<Row>,
  wanted: string,
  limit: number,
  numbers?: string,
): (FuzzyHit<Row> & { matchPercent: number })[] =>
  index
    .search(wanted, limit, numbers)
    .map((hit) => ({ ...hit, matchPercent: fuzzyScoreToPercent(hit.score, wanted, hit.item.titleCompare) }))

/** `title` is the wanted title before it was adjusted, from which its numbers are read best. */
export const topTitleFuzzyMatchGet = <Row extends FuzzyRow>(
  index: TitleFuzzyIndex<Row>,
  wanted: string,
  title = wanted,
) => fuzzyMatchesGet(index, wanted, 1, titleNumbersGet(title))[0] ?? null
