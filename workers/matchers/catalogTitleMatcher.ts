import { GameReleaseType, UserFileMatchSourceType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogTitleRow, UserFile } from '../../common/records'
import { MATCH_COMPLETE_MIN_PERCENT, matchComplete, matchFailed, SORT_SCORE, type UserFileMatch } from './matchers'
import { buildTitleCompareFuzzyIndex, fuzzyMatchesGet } from './pcFuzzyCore'
import type { TitleFuzzyIndex } from './TitleFuzzyIndex'
import { titleNumbersGet } from './titleNumbersGet'
import { titleVersionRemove } from './titleVersionRemove'

const FUZZY_MATCH_CANDIDATE_LIMIT = 8

const catalogReleasePriorityGet = ({ releaseType }: CatalogTitleRow) =>
  releaseType === GameReleaseType.RELEASED ? 0 : 1

/** Orders released games before all others, and games without a parent title before those with one. */
const releaseAndParentCompare = (one: CatalogTitleRow, other: CatalogTitleRow) =>
  catalogReleasePriorityGet(one) - catalogReleasePriorityGet(other) ||
  Number(!!one.titleParent) - Number(!!other.titleParent)

const catalogItemCompare = (one: CatalogTitleRow, other: CatalogTitleRow) =>
  releaseAndParentCompare(one, other) || one.id.localeCompare(other.id)

export function exactMatchMapBuild(catalog: CatalogTitleRow[]): Map<string, CatalogTitleRow> {
  const entries = new Map<string, CatalogTitleRow>()
  for (const entry of catalog) {
    // All titles without Latin letters or digits adjust to the empty text, and must not match each other.
    if (!entry.titleCompare) continue
    const stored = entries.get(entry.titleCompare)
    if (!stored || catalogItemCompare(entry, stored) < 0) entries.set(entry.titleCompare, entry)
  }
  return entries
}

/** `title` is the wanted title before it was adjusted, from which its numbers are read best. */
export function fuzzyMatchBestGet(
  index: TitleFuzzyIndex<CatalogTitleRow>,
  wanted: string,
  title = wanted,
): { item: CatalogTitleRow; score: number } | null {
  const matches = fuzzyMatchesGet(index, wanted, FUZZY_MATCH_CANDIDATE_LIMIT, titleNumbersGet(title))
  // The file "Yellow Version" belongs to "Yellow Version: Special Edition", however much less "Blue Version" differs.
  const continued = matches.filter(({ item }) => item.titleCompare.startsWith(wanted))
  const [best] = (continued.length > 0 ? continued : matches).sort(
    (one, other) =>
      other.matchPercent - one.matchPercent ||
      releaseAndParentCompare(one.item, other.item) ||
      Number(one.item.id > other.item.id) - Number(one.item.id < other.item.id),
  )
  return best ? { item: best.item, score: best.matchPercent } : null
}

export interface TitleCatalog {
  exact: Map<string, CatalogTitleRow>
  fuzzy: TitleFuzzyIndex<CatalogTitleRow>
}

export const titleCatalogCreate = (catalog: CatalogTitleRow[]): TitleCatalog => ({
  exact: exactMatchMapBuild(catalog),
  fuzzy: buildTitleCompareFuzzyIndex(catalog),
})

/**
 * Finds a file's game by its title. `taken` returns the fields that the file takes over from the matched catalogue
 * entry.
 */
export function titleMatchGet(
  { exact, fuzzy }: TitleCatalog,
  file: UserFile,
  taken: (entry: CatalogTitleRow, isExact: boolean) => Partial<UserFile>,
): UserFileMatch {
  const title = file.title ?? ''
  // A title that is nothing but a version, such as "Rev 2", is matched whole.
  const wanted = titleAdjust(titleVersionRemove(title)) || titleAdjust(title)
  const same = exact.get(titleAdjust(title)) ?? exact.get(wanted)
  const best = same ? { item: same, score: SORT_SCORE.MATCHED } : fuzzyMatchBestGet(fuzzy, wanted, title)
  if (!best || best.score < MATCH_COMPLETE_MIN_PERCENT) return matchFailed(file, best?.score)
  return matchComplete(file, {
    matchPercent: best.score,
    matchSource: same ? UserFileMatchSourceType.AUTO_TITLE_EXACT : UserFileMatchSourceType.AUTO_TITLE_FUZZY,
    sortScore: best.item.titleParent ? SORT_SCORE.NEW_WITH_PARENT : SORT_SCORE.NEW,
    ...taken(best.item, !!same),
  })
}
