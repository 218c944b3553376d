/*
 * Answers the calls of the music quiz: it lists the systems that can be played, suggests game
 * titles while a player types, and hands the rest to the attempt and edition modules. A quiz
 * starts either from all tracks of one system or from a daily, weekly or personal edition. The
 * later steps name the attempt in the path, and each of them loads it through ownAttempt before it
 * does its work.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { MusicQuizSummary } from '../../../common/records'
import { endpoint, type ServiceCall } from '../../http/endpoint'
import { notFound } from '../../http/Refusal'
import type { StoredTrack } from '../../store/communityKinds'
import { searchTextCreate } from '../titles'
import {
  attemptFinish,
  attemptRecord,
  attemptStart,
  ownAttempt,
  questionAnswer,
  questionChoices,
  resultRecord,
} from './quizAttempts'
import { type EditionKind, editionRecord, editionStart } from './quizEditions'

const GUESS_LETTERS = 5

/**
 * The cast does not check the code. An unknown one simply matches no track, which the start route
 * turns into its not-found answer.
 */
const tracksOf = ({ store }: ServiceCall, systemCode: string): StoredTrack[] =>
  store.find('track', { systemCode: systemCode as SystemCodeType })

/** Titles that begin with what was typed come first, then those that hold it. */
function titlesSuggest({ store, query }: ServiceCall, systemCode?: string) {
  const text = searchTextCreate(query.text('q') ?? '')
  // The length is that of the typed text without outer spaces, so " abcd " counts as 4 and gets no
  // suggestions. The search text is tested as well, because it can come out empty for longer
  // input, and an empty needle would match every title.
  if ((query.text('q') ?? '').trim().length < GUESS_LETTERS || !text) return { suggestions: [] }
  // instr gives a position that starts at 1, so "> 1" is 0 for titles that begin with the text,
  // and these sort first. The placeholders are filled by position, so the system code and the text
  // are each bound twice; a null code switches the system filter off.
  const games = store.select(
    'game',
    `game r WHERE instr(r.searchText, ?) AND (? IS NULL OR r.systemCode = ?) AND NOT r.isAdult
       AND r.systemCode IN (SELECT systemCode FROM track)
     ORDER BY instr(r.searchText, ?) > 1, r.titleSort, r.id`,
    text,
    systemCode ?? null,
    systemCode ?? null,
    text,
  )
  // Leaves one suggestion for each title. A later game of the same title replaces the earlier one
  // but keeps its place in the order. The limit is applied afterwards, so doubles use up no
  // places.
  const byTitle = new Map(games.map((game) => [game.title, game]))
  const meta = ({ systemCode: code, year }: (typeof games)[number]) => (year ? `${code} · ${year}` : code)
  return {
    suggestions: [...byTitle.values()]
      .slice(0, query.number('limit') ?? 12)
      .map((game) => ({ id: game.id, title: game.title, meta: meta(game) })),
  }
}

/**
 * Kind and path are separate because personal editions are served below the weekly path.
 */
const editionEndpoints = (kind: EditionKind, path: 'daily' | 'weekly' | 'weekly/personal') => [
  endpoint(`GET /quizzes/music/editions/${path}/current`, (call) => editionRecord(call, kind)),
  endpoint(`POST /quizzes/music/editions/${path}/start`, (call) => editionStart(call, kind)),
]

export const quizEndpoints = [
  endpoint('GET /quizzes/music/systems', ({ store, addresses }) =>
    store.find('system', {}, { order: 'sortOrder' }).flatMap(({ code, title }): MusicQuizSummary[] => {
      const tracks = store.find('track', { systemCode: code })
      // The empty array makes flatMap drop a system without tracks. For the others, the game of
      // the first track lends its cover to the whole system.
      if (!tracks[0]) return []
      const cover = addresses.media(`/media/cover/${tracks[0].gameId}.svg`)
      return [{ code, title, eligibleTrackCount: tracks.length, urlFrontCover: cover, urlFrontCoverThumb: cover }]
    }),
  ),

  ...editionEndpoints('daily', 'daily'),
  ...editionEndpoints('weekly', 'weekly'),
  ...editionEndpoints('personal', 'weekly/personal'),

  endpoint('GET /quizzes/music/editions/{editionId}/autocomplete', (call) => titlesSuggest(call)),

  endpoint('GET /quizzes/music/{quizCode}/autocomplete', (call) => {
    // The same path segment holds a system code before the start and an attempt id afterwards, so
    // the system is tried first.
    const code = call.params.quizCode
    if (call.store.get('system', code)) return titlesSuggest(call, code)
    const attempt = ownAttempt(call, code)
    // Suggestions for an edition are not narrowed to the system of the attempt.
    return titlesSuggest(call, attempt.editionId ? undefined : attempt.systemCode)
  }),

  endpoint('POST /quizzes/music/{quizCode}/start', (call) => {
    const tracks = tracksOf(call, call.params.quizCode)
    if (!tracks[0]) throw notFound('Quiz')
    // The question count is at least 1 and whole: 0 becomes 1, 7.9 becomes 7, and a missing one
    // becomes 10.
    const attempt = attemptStart(call, {
      systemCode: tracks[0].systemCode,
      editionId: null,
      questionCount: Math.max(1, Math.floor(call.body.number('questionCount') ?? 10)),
      timeLimitMs: call.body.number('timeLimitMs'),
      tracks,
    })
    return attemptRecord(call, attempt)
  }),

  endpoint('GET /quizzes/music/{attemptId}/mc/{questionId}', (call) =>
    call.store.transaction(() =>
      questionChoices(call, ownAttempt(call, call.params.attemptId), call.params.questionId),
    ),
  ),

  endpoint('POST /quizzes/music/{attemptId}/answer', (call) =>
    questionAnswer(call, ownAttempt(call, call.params.attemptId)),
  ),

  endpoint('POST /quizzes/music/{attemptId}/finish', (call) =>
    attemptFinish(call, ownAttempt(call, call.params.attemptId)),
  ),

  endpoint('GET /quizzes/music/{attemptId}/results', (call) => {
    const attempt = ownAttempt(call, call.params.attemptId)
    if (!attempt.isFinished) throw notFound('Result')
    return resultRecord(call, attempt)
  }),

  // The new attempt replaces the old one.
  endpoint('POST /quizzes/music/{attemptId}/restart', (call) => {
    const { id, systemCode, editionId, timeLimitMs, questions } = ownAttempt(call, call.params.attemptId)
    const trackIds = questions.map((question) => question.trackId)
    // A restarted edition gets exactly the tracks of its old questions, while a plain quiz is
    // given all tracks of its system again.
    const tracks = editionId ? call.store.find('track', { id: trackIds }) : tracksOf(call, systemCode)
    call.store.remove('quizAttempt', id)
    const plan = { systemCode, editionId, timeLimitMs, questionCount: questions.length, tracks }
    return attemptRecord(call, attemptStart(call, plan))
  }),
]
