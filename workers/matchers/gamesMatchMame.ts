import { parse } from 'node:path'
import { UserFileMatchSourceType } from '../../common/enumerations'
import type { WorkerInput } from '../protocol/WorkerJobs'
import { filesWithoutGame, matchComplete, matchesGet, matchResultsProcess, SORT_SCORE } from './matchers'

/** A set's file is named by its code. Files of unknown sets keep the state that the service has of them. */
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
