/*
 * Offers quizzes that belong to a day or a week: two that are the same for all players, and a
 * personal one drawn from the player's own games. The edition's id is worked out from its kind and
 * period, and for the personal one from the account too, so no edition has to be stored. An
 * attempt that carries this id shows that the player has begun. Days and weeks are counted in UTC,
 * so the editions change at the same moment everywhere.
 */
import type { QuizEdition } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import { Refusal } from '../../http/Refusal'
import type { StoredQuizAttempt, StoredTrack } from '../../store/communityKinds'
import { idOf } from '../../store/ids'
import { levelOf, standingsGet } from '../achievements/progression'
import { IN_LIBRARY } from '../userGames'
import { attemptRecord, attemptStart, resultRecord } from './quizAttempts'

const DAY_MS = 86_400_000
const MIN_USER_LEVEL = 3
const MIN_LIBRARY_GAMES = 6

const dayKey = (now: Date) => now.toISOString().slice(0, 10)

/** A week belongs to the year of its Thursday: "2026-W01" can begin in December. */
export function weekKey(now: Date): string {
  // Sunday is 0 in JavaScript and has to count as 7, or it would fall into the following week.
  // Monday moves 3 days forward to its Thursday, Sunday 3 days back.
  const thursday = new Date(now.getTime() + (4 - (now.getUTCDay() || 7)) * DAY_MS)
  const year = thursday.getUTCFullYear()
  // Thursday 2026-04-30 lies 119 days after the first of January, which is 17 full weeks, so it is
  // in week 18.
  const week = Math.floor((thursday.getTime() - Date.UTC(year, 0, 1)) / DAY_MS / 7) + 1
  return `${year}-W${String(week).padStart(2, '0')}`
}

/**
 * The counts are what is aimed at: a draw from fewer tracks gives fewer questions.
 */
const editions = {
  daily: { questionCount: 8, periodKey: dayKey },
  weekly: { questionCount: 15, periodKey: weekKey },
  personal: { questionCount: 12, periodKey: weekKey },
}
export type EditionKind = keyof typeof editions
/**
 * Less than a full call, so that an attempt can also be begun without a request's query or body.
 */
type EditionCall = Pick<ServiceCall, 'store' | 'account' | 'now'>

/** The tracks of the games that the player owns. */
const ownTracks = ({ store, account }: EditionCall): StoredTrack[] =>
  store.select(
    'track',
    `track r WHERE r.gameId IN (SELECT r.gameId FROM userGame r WHERE r.accountId = ? AND ${IN_LIBRARY})`,
    account.id,
  )

/** Whether the player may have a quiz of their own. */
function personalTerms(call: ServiceCall) {
  // An account without a standing counts as having no experience points.
  const xpTotal = standingsGet(call.store, call.now).get(call.account.id)?.xp.ALL_TIME ?? 0
  // The query gives one row for each track, so the games are counted through a set. An owned game
  // without any track does not count.
  const libraryGameCount = new Set(ownTracks(call).map((track) => track.gameId)).size
  const reason =
    levelOf(xpTotal, call.addresses).level < MIN_USER_LEVEL
      ? ('insufficient_level' as const)
      : libraryGameCount < MIN_LIBRARY_GAMES
        ? ('insufficient_library' as const)
        : undefined
  // The limits and the present count go along even when the player is refused, so that the
  // progress can be shown.
  return {
    eligible: !reason,
    ...(reason && { reason }),
    minUserLevel: MIN_USER_LEVEL,
    minLibraryGames: MIN_LIBRARY_GAMES,
    libraryGameCount,
  }
}

function editionFind(call: EditionCall, kind: EditionKind) {
  const periodKey = editions[kind].periodKey(call.now)
  // The account's id makes a personal edition differ from player to player. The others must not
  // depend on it, or their questions would differ too.
  const owner = kind === 'personal' ? call.account.id : ''
  const editionId = idOf('quizEdition', `${kind} ${periodKey} ${owner}`)
  return { editionId, periodKey, attempt: call.store.first('quizAttempt', { accountId: call.account.id, editionId }) }
}

function attemptSummary(call: ServiceCall, attempt: StoredQuizAttempt): QuizEdition['attempt'] {
  if (!attempt.isFinished) return { attemptId: attempt.id, status: 'IN_PROGRESS' }
  // The score is worked out from the stored answers by the same function as the full result, so
  // the two agree.
  const { totalScore, correctCount, questionCount } = resultRecord(call, attempt)
  const result = { score: totalScore, answersCorrect: correctCount, answersTotal: questionCount }
  return { attemptId: attempt.id, status: 'COMPLETED', ...result }
}

export function editionRecord(call: ServiceCall, kind: EditionKind): QuizEdition {
  const { editionId, periodKey, attempt } = editionFind(call, kind)
  // Once begun, the edition reports the number of questions really drawn, which can be below the
  // planned one.
  return {
    editionId,
    periodKey,
    questionCount: attempt?.questions.length ?? editions[kind].questionCount,
    attempt: attempt ? attemptSummary(call, attempt) : null,
    ...(kind === 'personal' && personalTerms(call)),
  }
}

/** Begins the edition of the day or week, or goes on where the player has left it. */
export function editionStart(call: ServiceCall, kind: EditionKind) {
  // The terms apply to beginning only. A player who has an attempt can go on with it even if their
  // library has become too small since.
  if (kind === 'personal' && !editionFind(call, kind).attempt && !personalTerms(call).eligible)
    throw new Refusal(400, 'Your quiz is not unlocked yet')
  return attemptRecord(call, editionAttempt(call, kind))
}

export function editionAttempt(call: EditionCall, kind: EditionKind): StoredQuizAttempt {
  const { editionId, attempt } = editionFind(call, kind)
  // A function, so that the tracks are loaded only when there is no attempt yet.
  const tracks = () => (kind === 'personal' ? ownTracks(call) : call.store.find('track'))
  const { questionCount } = editions[kind]
  // A finished attempt is returned as well, so this never begins the same edition a second time.
  return attempt ?? attemptStart(call, { systemCode: null, editionId, questionCount, tracks: tracks() })
}
