import { parse } from 'node:path'
import { UserFileMatchSourceType } from '../../common/enumerations'
import type { WorkerInput } from '../protocol/WorkerJobs'
import { filesWithoutGame, matchComplete, matchesGet, matchResultsProcess, SORT_SCORE } from './matchers'

/**
 * Matches a set by its file name, which is its code. Unknown sets are left out, so that the service changes nothing.
 */
export function gamesMatchMame({ catalog, userFiles }: WorkerInput<'systemGamesMatchMame'>) {
  const entries = new Map(catalog.map((entry) => [entry.code, entry]))
  const matches = matchesGet('systemGamesMatchMame', filesWithoutGame(userFiles), (file) => {
    const entry = entries.get(parse(file.path).name)
    if (!entry) return null
    return matchComplete(file, {
      gameId: entry.gameId,
      catalogId: entry.id,
      title: entry.title,
      matchSource: UserFileMatchSourceType.AUTO_MAME_CODE,
      sortScore: SORT_SCORE.NEW_WITH_PARENT,
    })
  })
  return matchResultsProcess(userFiles, matches)
}
