import { UserFileMatchModeType } from '../../common/enumerations'
import type { UserFile } from '../../common/records'
import { progressSenderCreate } from '../protocol/progressSender'
import type { SystemGamesMatchResult, WorkerName } from '../protocol/WorkerJobs'

/** Values of `matchPercent` for certain matches, and of `sortScore`, which orders the files of one game. */
export const SORT_SCORE = { MATCHED: 100, MATCHED_WITH_PARENT: 99, NEW: 98, NEW_WITH_PARENT: 97, NIL: 0 } as const

/** Fuzzy matches below this percent are rejected. */
export const MATCH_COMPLETE_MIN_PERCENT = 75

type MatchField = 'gameId' | 'matchMode' | 'matchPercent' | 'matchSource'
/** A file record with the result of its match. */
export type UserFileMatch = Omit<UserFile, MatchField> & Partial<Pick<UserFile, MatchField>>

export const matchComplete = (file: UserFile, match: Partial<UserFile>): UserFileMatch => ({
  ...file,
  matchMode: UserFileMatchModeType.COMPLETE,
  matchPercent: SORT_SCORE.MATCHED,
  ...match,
})

export const matchFailed = (file: UserFile, matchPercent: number = SORT_SCORE.NIL): UserFileMatch => ({
  ...file,
  matchMode: UserFileMatchModeType.FAILED,
  matchPercent,
  matchSource: null,
})

export const filesWithoutGame = (userFiles: UserFile[]) => userFiles.filter(({ gameId }) => !gameId)

/**
 * Matches one file after another and reports progress. A file for which `match` returns nothing keeps its stored state.
 */
export function matchesGet(
  worker: WorkerName,
  files: UserFile[],
  matchGet: (file: UserFile) => UserFileMatch | null,
): UserFileMatch[] {
  const progressSend = progressSenderCreate(worker, 'matching')
  progressSend(0, files.length, true)
  return files.flatMap((file, at) => {
    const match = matchGet(file)
    progressSend(at + 1, files.length, at + 1 === files.length)
    return match ?? []
  })
}

/** Returns what the service stores: the matched files, and a user game for every game that is new in the library. */
export function matchResultsProcess(
  existingUserFiles: UserFile[],
  results: UserFileMatch[] = [],
): SystemGamesMatchResult {
  const userFiles = results.map((result) => ({
    ...result,
    gameId: result.gameId || null,
    matchMode: result.matchMode ?? UserFileMatchModeType.DEFAULT,
    matchPercent: result.matchPercent ?? 0,
    matchSource: result.matchSource ?? null,
  }))
  const gameIds = new Set(existingUserFiles.map(({ gameId }) => gameId))
  const userGames: SystemGamesMatchResult['userGames'] = []
  for (const { gameId, catalogId, systemCode, source, matchMode } of userFiles) {
    if (!gameId || gameIds.has(gameId) || matchMode !== UserFileMatchModeType.COMPLETE) continue
    gameIds.add(gameId)
    userGames.push({ gameId, catalogId, systemCode, source })
  }
  return { userFiles, userGames }
}
