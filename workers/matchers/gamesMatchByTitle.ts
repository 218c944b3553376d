import type { WorkerInput } from '../protocol/WorkerJobs'
import { titleCatalogCreate, titleMatchGet } from './catalogTitleMatcher'
import { filesWithoutGame, matchesGet, matchResultsProcess, SORT_SCORE } from './matchers'

/** Matches games of systems whose files carry no id. The file keeps its own title, which may name a version. */
export function gamesMatchByTitle({ catalog, userFiles }: WorkerInput<'systemGamesMatchByTitle'>) {
  const titleCatalog = titleCatalogCreate(catalog)
  const matches = matchesGet('systemGamesMatchByTitle', filesWithoutGame(userFiles), (file) =>
    titleMatchGet(titleCatalog, file, ({ id }, isExact) => ({
      gameId: id,
      ...(isExact && { sortScore: SORT_SCORE.MATCHED }),
    })),
  )
  return matchResultsProcess(userFiles, matches)
}
