import type { Measure } from '../../data/achievements'
import type { Store } from '../../store/Store'
import { IN_LIBRARY } from '../userGames'

type Count = (store: Store, accountId: string) => number

const query =
  (sql: string): Count =>
  (store, accountId) =>
    store.rows<{ value: number | null }>(sql, accountId)[0]?.value ?? 0

const events =
  (event: string): Count =>
  (store, accountId) =>
    store.count('usageEvent', { accountId, event })

const PLAYED = `r.accountId = ? AND (json_extract(r.data, '$.timesPlayedCount') > 0 OR r.recentlyPlayedAt IS NOT NULL)`

/** How each measure that achievements depend on is counted for an account. */
export const measures: Record<Measure, Count> = {
  gamesOwned: query(`SELECT count(*) AS value FROM userGame r WHERE r.accountId = ? AND ${IN_LIBRARY}`),
  systemsOwned: query(
    `SELECT count(DISTINCT r.systemCode) AS value FROM userGame r WHERE r.accountId = ? AND ${IN_LIBRARY}`,
  ),
  gamesPlayed: query(`SELECT count(*) AS value FROM userGame r WHERE ${PLAYED}`),
  minutesPlayed: query(
    `SELECT sum(json_extract(r.data, '$.minutesPlayedCount')) AS value FROM userGame r WHERE r.accountId = ?`,
  ),
  favorites: query(
    `SELECT count(*) AS value FROM collectionGame r JOIN collection c ON c.id = r.collectionId
     WHERE r.accountId = ? AND c.kind = 'FAVORITES'`,
  ),
  collectionGames: (store, accountId) => store.count('collectionGame', { accountId }),
  librarySearches: events('LIBRARY_SEARCH'),
  tracksPlayed: events('TRACK_PLAY'),
  tracksRated: (store, accountId) => store.count('trackRating', { accountId }),
  quizzesFinished: (store, accountId) => store.count('quizAttempt', { accountId, isFinished: true }),
  quizAnswersRight: query(
    `SELECT count(*) AS value FROM quizAttempt r, json_each(r.data, '$.answers') answer
     WHERE r.accountId = ? AND json_extract(answer.value, '$.correct')`,
  ),
}
