/*
 * Turns an account's stored records into the numbers that achievement goals are compared with.
 * Each measure is a function of store and account, built either on a plain record count or on an
 * SQL query that yields one value. Callers with many goals to check go through the remembering
 * lookup at the end, while others can call a single measure directly.
 */
import { SUMMIT_TRIALS } from '../../../common/challenges/summitTrials'
import { UsageEventType } from '../../../common/enumerations'
import type { Measure } from '../../data/achievements'
import type { Store } from '../../store/Store'
import { IN_LIBRARY } from '../userGames'

type Count = (store: Store, accountId: string) => number

/**
 * The SQL must name its result value and hold exactly one placeholder, which receives the account
 * id. A sum over no rows is NULL in SQL, so an account without games gets 0 minutes here.
 */
const query =
  (sql: string): Count =>
  (store, accountId) =>
    store.rows<{ value: number | null }>(sql, accountId)[0]?.value ?? 0

/**
 * Gives every usage event type a measure of its own name, so a new type is counted without another
 * entry below. The cast is needed because fromEntries loses the key type.
 */
const eventMeasures = Object.fromEntries(
  Object.values(UsageEventType).map((event): [UsageEventType, Count] => [
    event,
    (store, accountId) => store.count('usageEvent', { accountId, event }),
  ]),
) as Record<UsageEventType, Count>

/**
 * Brings its own account placeholder and expects userGame under the alias r. The brackets keep the
 * OR inside the account's rows; without them, games of other accounts with a recentlyPlayedAt
 * would count too.
 */
const PLAYED = `r.accountId = ? AND (json_extract(r.data, '$.timesPlayedCount') > 0 OR r.recentlyPlayedAt IS NOT NULL)`

/** Stages of the campaign in which the best that the player has reached fulfils a condition. */
const summitStages = (condition: string) =>
  query(
    `SELECT count(*) AS value FROM
       (SELECT r.stageId FROM stageAttempt r JOIN challengeSet s ON s.id = r.setId
        WHERE r.accountId = ? AND s.groupSlug = '${SUMMIT_TRIALS.groupSlug}' GROUP BY r.stageId HAVING ${condition})`,
  )

/** How each measure that achievements depend on is counted for an account. */
export const measures: Record<Measure, Count> = {
  ...eventMeasures,
  // Unlocks from other sources do not count towards this measure.
  achievementsUnlocked: (store, accountId) => store.count('achievementUnlock', { accountId, source: 'VANTOR' }),
  albumsRequested: (store, accountId) => store.count('albumRequest', { accountId }),
  cloudSaves: (store, accountId) => store.count('userFileSave', { accountId }),
  // Leaves out collections of other kinds, such as the favorites.
  collectionsMade: (store, accountId) => store.count('collection', { accountId, kind: 'CUSTOM' }),
  coresInstalled: (store, accountId) => store.count('userEmulatorCore', { accountId }),
  // The in-app emulator does not count: the program installs it by itself.
  emulatorsInstalled: query(
    "SELECT count(*) AS value FROM userEmulator r WHERE r.accountId = ? AND json_extract(r.data, '$.os') <> 'WEB'",
  ),
  picturesSent: (store, accountId) => store.count('gameAsset', { userId: accountId }),
  playlists: (store, accountId) => store.count('playlist', { accountId }),
  rainbowStages: (store, accountId) => store.count('stageAttempt', { accountId, isRainbow: true }),
  saveStates: (store, accountId) => store.count('userFileState', { accountId }),
  stagesCleared: query('SELECT count(DISTINCT r.stageId) AS value FROM stageAttempt r WHERE r.accountId = ?'),
  summitThreeStarStages: summitStages('max(r.stars) >= 3'),
  summitRainbowStages: summitStages('max(r.stars) >= 3 AND max(r.isRainbow)'),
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
  // Counts entries over all collections, favorites included, so a game kept in two collections
  // counts twice.
  collectionGames: (store, accountId) => store.count('collectionGame', { accountId }),
  tracksRated: (store, accountId) => store.count('trackRating', { accountId }),
  quizzesFinished: (store, accountId) => store.count('quizAttempt', { accountId, isFinished: true }),
  quizAnswersRight: query(
    `SELECT count(*) AS value FROM quizAttempt r, json_each(r.data, '$.answers') answer
     WHERE r.accountId = ? AND json_extract(answer.value, '$.correct')`,
  ),
}

/** Counts each measure once: several achievements ask for the same, with other goals. */
export function measuresOf(store: Store, accountId: string): (measure: Measure) => number {
  // Lives as long as the returned function. A value stays as first counted, so records stored
  // later are seen only through a new call of measuresOf.
  const known = new Map<Measure, number>()
  return (measure) => {
    // With ?? a remembered 0 is used again, where || would repeat the query.
    const value = known.get(measure) ?? measures[measure](store, accountId)
    known.set(measure, value)
    return value
  }
}
