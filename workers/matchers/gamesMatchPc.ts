/*
 * Matches PC files against the catalogue and logs how the run went. Two maps and a fuzzy index are
 * built once, then each file without a game passes the stages in turn: a Steam id decides alone,
 * else the exact title is looked up, else the nearest one is searched for and taken from 75
 * percent up. The searches are noted along the way for the summary. The merging step at the end
 * gets the full list of files, since those left out of matching show which games the player has.
 */
import { UserFileMatchSourceType } from '../../common/enumerations'
import { titleAdjust } from '../../common/library/titleAdjust'
import type { CatalogPcRow, UserFile } from '../../common/records'
import { logger } from '../protocol/logger'
import type { WorkerInput } from '../protocol/WorkerJobs'
import {
  filesWithoutGame,
  MATCH_COMPLETE_MIN_PERCENT,
  matchComplete,
  matchesGet,
  matchFailed,
  matchResultsProcess,
  SORT_SCORE,
  type UserFileMatch,
} from './matchers'
import { buildTitleCompareFuzzyIndex, topTitleFuzzyMatchGet } from './pcFuzzyCore'
import { titleVersionRemove } from './titleVersionRemove'

// File names that say nothing about the game, such as setup.exe. They are only counted, for the log.
const GENERIC_PC_TITLE_PATTERN =
  /^(exe|game|setup|launcher|launch|start|play|application|app|x64|x86|win64|win32)[ ._-]*\d*$/i
/**
 * Applies to the adjusted title, so one of which nothing is left counts as generic as well.
 */
const GENERIC_LENGTH_MOST = 5

const log = (message: string) => logger.info(`[WorkerMatchPc] ${message}`)
const msSince = (startedAt: number) => Math.round(performance.now() - startedAt)

/** Steam games are matched by their app id alone, all others by their title. */
export function gamesMatchPc({ catalog, userFiles }: WorkerInput<'systemGamesMatchPc'>) {
  const startedAt = performance.now()
  log(`START catalogSize=${catalog.length}, userFiles=${userFiles.length}`)
  const { steamMap, titleMap } = buildCatalogMaps(catalog)
  log(`Catalog maps built ms=${msSince(startedAt)}, steamMap=${steamMap.size}, titleMap=${titleMap.size}`)
  const files = filesWithoutGame(userFiles)
  log(`Files eligible for matching=${files.length}/${userFiles.length}`)
  const indexStartedAt = performance.now()
  const index = buildTitleCompareFuzzyIndex(catalog)
  log(`Fuzzy index built ms=${msSince(indexStartedAt)}, catalogSize=${catalog.length}`)

  // Filled by the callback below, so the summary can be made only after `matchesGet` has returned.
  const searches: FuzzySearch[] = []
  const matchesStartedAt = performance.now()
  const matches = matchesGet('systemGamesMatchPc', files, (file) => {
    if (file.catalogId) return entryMatch(file, steamMap.get(file.catalogId), UserFileMatchSourceType.AUTO_STEAM_APP_ID)
    if (!file.title) return matchFailed(file)
    // Without its version a title such as "v1.1" is empty, and then the full one is searched for.
    const wanted = titleAdjust(titleVersionRemove(file.title)) || titleAdjust(file.title)
    // The full title goes first, so an entry whose own name ends like a version is preferred to
    // one with the shortened name.
    const same = titleMap.get(titleAdjust(file.title)) ?? titleMap.get(wanted)
    if (same) return entryMatch(file, same, UserFileMatchSourceType.AUTO_TITLE_EXACT)
    const searchStartedAt = performance.now()
    const best = topTitleFuzzyMatchGet(index, wanted, file.title)
    searches.push({ wanted, ms: performance.now() - searchStartedAt })
    // A rejected hit leaves its percent on the file, such as 71; with no hit at all the percent is
    // 0.
    if (!best || best.matchPercent < MATCH_COMPLETE_MIN_PERCENT) return matchFailed(file, best?.matchPercent)
    return entryMatch(file, best.item, UserFileMatchSourceType.AUTO_TITLE_FUZZY, best.matchPercent)
  })
  log(`Matching summary ${summaryOf(files, matches, searches)}`)
  log(`matchesGet completed ms=${msSince(matchesStartedAt)}`)

  const resultStartedAt = performance.now()
  const result = matchResultsProcess(userFiles, matches)
  log(`Result merged ms=${msSince(resultStartedAt)}, totalMs=${msSince(startedAt)}`)
  return result
}

/** If several entries have the same key, the last one is used. */
function buildCatalogMaps(catalog: CatalogPcRow[]) {
  const steamMap = new Map<string, CatalogPcRow>()
  const titleMap = new Map<string, CatalogPcRow>()
  for (const entry of catalog) {
    // Entries without an id or a key stay out of that map. An empty key would catch titles that
    // adjust to nothing.
    if (entry.steamAppId) steamMap.set(entry.steamAppId, entry)
    if (entry.titleCompare) titleMap.set(entry.titleCompare, entry)
  }
  return { steamMap, titleMap }
}

/**
 * A missing entry becomes a failed match. A found one gives the file the catalogue's title, and
 * 100 percent unless the caller passes another figure.
 */
function entryMatch(
  file: UserFile,
  entry: CatalogPcRow | undefined,
  matchSource: UserFileMatchSourceType,
  matchPercent: number = SORT_SCORE.MATCHED,
) {
  if (!entry) return matchFailed(file)
  const { gameId, title } = entry
  return matchComplete(file, { gameId, title, matchPercent, matchSource, sortScore: SORT_SCORE.NEW })
}

interface FuzzySearch {
  wanted: string
  ms: number
}

function summaryOf(files: UserFile[], matches: UserFileMatch[], searches: FuzzySearch[]): string {
  const matchedBy = (source: UserFileMatchSourceType) =>
    matches.filter(({ matchSource }) => matchSource === source).length
  // Summed before rounding: 1000 searches of 0.4 ms give 400, not 0.
  const fuzzyTotalMs = searches.reduce((total, { ms }) => total + ms, 0)
  const slowest = searches.toSorted((one, other) => other.ms - one.ms)[0]
  // Failures at 0 percent are left out of `fuzzyRejected`, so accepted and rejected together can
  // be fewer than attempted. The order of the keys is the order in the log, which the test relies
  // on.
  const statistics = {
    total: files.length,
    steamCatalogIds: files.filter(({ catalogId }) => catalogId).length,
    steamMatched: matchedBy(UserFileMatchSourceType.AUTO_STEAM_APP_ID),
    exactAttempted: files.filter(({ catalogId, title }) => !catalogId && title).length,
    exactMatched: matchedBy(UserFileMatchSourceType.AUTO_TITLE_EXACT),
    fuzzyAttempted: searches.length,
    fuzzyAccepted: matchedBy(UserFileMatchSourceType.AUTO_TITLE_FUZZY),
    fuzzyRejected: matches.filter(({ matchSource, matchPercent }) => !matchSource && matchPercent).length,
    fuzzyTotalMs: Math.round(fuzzyTotalMs),
    fuzzyAvgMs: searches.length ? Math.round(fuzzyTotalMs / searches.length) : 0,
    fuzzySlowestMs: Math.round(slowest?.ms ?? 0),
    fuzzySlowestTitle: slowest ? `"${slowest.wanted}"` : 'n/a',
    fuzzyGenericQueryCount: searches.filter(
      ({ wanted }) => wanted.length <= GENERIC_LENGTH_MOST || GENERIC_PC_TITLE_PATTERN.test(wanted),
    ).length,
  }
  return Object.entries(statistics)
    .map(([name, value]) => `${name}=${value}`)
    .join(', ')
}
