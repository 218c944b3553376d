/*
 * Runs a music quiz from the draw of its questions to its result. A plan becomes a stored attempt,
 * which then collects the questions whose choices were shown and one answer for each question,
 * until finishing closes it and counts the unlocks. The draws depend on seeds, not on chance at
 * the time of the call, so asking again gives the same questions or choices. The stored attempt is
 * the one shared state: records for the player and results are worked out from it whenever they
 * are needed.
 */
import type { SystemCodeType } from '../../../common/enumerations'
import type { QuizAnswer, QuizAttempt, QuizResult } from '../../../common/records'
import type { ServiceCall } from '../../http/endpoint'
import { notFound, Refusal } from '../../http/Refusal'
import { randomCreate } from '../../pictures/random'
import type { StoredQuizAttempt, StoredTrack } from '../../store/communityKinds'
import { idNew } from '../../store/ids'
import { achievementsEvaluate } from '../achievements/unlocks'
import { guessJudge } from './guesses'

/** After this time the choices can be shown. An answer that was picked from them counts half. */
const CHOICES_AFTER_MS = 30_000
/**
 * The right title is one of the four.
 */
const CHOICES = 4
/**
 * Used when the plan sets no limit of its own. The attempt keeps its limit, and answer times are
 * cut to it.
 */
const TIME_LIMIT_MS = 60_000

/**
 * What a quiz is to be drawn from. Without a system code the attempt takes that of its first
 * track, and without an edition id the draw is particular to the attempt. The question count is an
 * upper bound: fewer playable tracks make a shorter quiz.
 */
export interface QuizPlan {
  systemCode: SystemCodeType | null
  editionId: string | null
  questionCount: number
  timeLimitMs?: number
  tracks: StoredTrack[]
}

/** Shuffles by a seed. The order of two values does not depend on which other values are in the list. */
function shuffled<Value>(values: readonly Value[], seed: string, keyOf: (value: Value) => string): Value[] {
  // Each value gets its place from the seed and its own key alone, so a new track or game in the
  // list does not reorder the others. Mapping first makes a new array, so the caller's list is not
  // sorted in place.
  return values
    .map((value) => ({ value, place: randomCreate(`${seed} ${keyOf(value)}`).next() }))
    .sort((a, b) => a.place - b.place)
    .map(({ value }) => value)
}

/** Picks tracks so that every game comes once before any comes twice. */
function tracksPick(tracks: StoredTrack[], count: number, seed: string): StoredTrack[] {
  const seen = new Map<string, number>()
  return shuffled(tracks, seed, (track) => track.id)
    .map((track) => {
      // The turn says how many tracks of the same game came earlier. The shuffled tracks A1, A2,
      // B1 get the turns 0, 1, 0 and end up as A1, B1, A2, because the sort keeps the shuffled
      // order among equal turns.
      const turn = seen.get(track.gameId) ?? 0
      seen.set(track.gameId, turn + 1)
      return { track, turn }
    })
    .sort((a, b) => a.turn - b.turn)
    .slice(0, count)
    .map(({ track }) => track)
}

export function attemptStart(call: Pick<ServiceCall, 'store' | 'account'>, plan: QuizPlan): StoredQuizAttempt {
  // The id is made before the draw because a quiz outside an edition uses it as its seed.
  const id = idNew()
  // The questions of an edition are the same for everybody who plays it.
  const playable = plan.tracks.filter((track) => !track.isWithoutFile)
  const tracks = tracksPick(playable, plan.questionCount, plan.editionId ?? id)
  // Without a playable track nothing is stored, so an attempt has at least one question and the
  // result can divide by their number.
  if (!tracks[0]) throw notFound('Quiz')
  return call.store.insert('quizAttempt', {
    id,
    accountId: call.account.id,
    systemCode: plan.systemCode ?? tracks[0].systemCode,
    editionId: plan.editionId,
    timeLimitMs: plan.timeLimitMs ?? TIME_LIMIT_MS,
    questions: tracks.map((track, index) => ({ id: `q${index + 1}`, trackId: track.id, gameId: track.gameId })),
    answers: [],
    choicesSeen: [],
    isFinished: false,
    unlocksAwarded: 0,
  })
}

export function ownAttempt({ store, account }: ServiceCall, id: string): StoredQuizAttempt {
  const attempt = store.get('quizAttempt', id)
  // A missing attempt and one of another account get the same refusal, so the answer does not tell
  // that the id exists.
  if (attempt?.accountId !== account.id) throw notFound('Quiz attempt')
  return attempt
}

/** Some games have no picture, and some have a film beside it. */
const pictureShare = (gameId: string) => randomCreate(`${gameId} quiz picture`).next()
/**
 * Picture and film depend on the same number, which is fixed for a game. A share of 0.05 gives
 * neither, 0.5 a picture, and 0.9 both, so a film never comes without a picture.
 */
const screenshotOf = ({ addresses }: ServiceCall, gameId: string) =>
  pictureShare(gameId) < 0.08 ? null : addresses.media(`/media/screenshot/${gameId}.1.svg`)
const previewOf = ({ addresses }: ServiceCall, gameId: string) =>
  pictureShare(gameId) > 0.7 ? addresses.media(`/media/trailer/${gameId}.mp4`) : null
const soundOf = ({ addresses }: ServiceCall, trackId: string) => addresses.media(`/media/track/${trackId}.wav`)

/**
 * The answers given so far go along, so that the player can resume. A track that is no longer
 * stored leaves an empty title and a duration of 0 and does not break the record.
 */
export function attemptRecord(call: ServiceCall, attempt: StoredQuizAttempt): QuizAttempt {
  const trackIds = attempt.questions.map((question) => question.trackId)
  const tracks = new Map(call.store.find('track', { id: trackIds }).map((track) => [track.id, track]))
  return {
    attemptId: attempt.id,
    systemCode: attempt.systemCode,
    editionId: attempt.editionId,
    questionCount: attempt.questions.length,
    timeLimitMs: attempt.timeLimitMs,
    questions: attempt.questions.map(({ id, trackId, gameId }) => ({
      id,
      trackFile: soundOf(call, trackId),
      trackTitle: tracks.get(trackId)?.title ?? '',
      trackId,
      trackDuration: tracks.get(trackId)?.duration ?? 0,
      gameId,
      screenshotUrl: screenshotOf(call, gameId),
      previewVideoUrl: previewOf(call, gameId),
    })),
    resumeAnswers: attempt.answers,
  }
}

/**
 * Gives the game behind a question, not the question itself. The id is searched within this
 * attempt, since ids such as q1 occur in every attempt.
 */
function questionOf(call: ServiceCall, attempt: StoredQuizAttempt, questionId: string) {
  const question = attempt.questions.find((candidate) => candidate.id === questionId)
  const game = question && call.store.get('game', question.gameId)
  if (!game) throw notFound('Question')
  return game
}

export function questionChoices(call: ServiceCall, attempt: StoredQuizAttempt, questionId: string) {
  const game = questionOf(call, attempt, questionId)
  const { choicesSeen } = attempt
  // From now on a late answer to this question counts half. The id is added once, however often
  // the choices are fetched.
  if (!choicesSeen.includes(questionId))
    call.store.change('quizAttempt', attempt, { choicesSeen: [...choicesSeen, questionId] })
  const others = call.store
    .find('game', { systemCode: game.systemCode, releaseType: 'RELEASED', isAdult: false })
    .map((other) => other.title)
  // Attempt and question make the seed, so fetching again shows the same titles in the same order
  // and cannot be used to single out the right one.
  const seed = `${attempt.id} ${questionId}`
  // Several games can share a title, so repeats are removed, and the right title is taken out to
  // appear just once.
  const wrong = shuffled([...new Set(others)], seed, String).filter((title) => title !== game.title)
  // This shuffle needs a seed of its own. The wrong titles were picked for having the lowest
  // places under the first seed, so with that one the right title would mostly come last.
  const titles = shuffled([game.title, ...wrong.slice(0, CHOICES - 1)], `${seed} places`, String)
  return { questionId, choices: titles.map((title) => ({ title })) }
}

/**
 * Judges without storing anything, so it serves for checks as well as for final answers. The title
 * is taken out of the given fields and returned as expectedTitle.
 */
export function answerJudge(
  { choicesSeen }: StoredQuizAttempt,
  { title, ...given }: { questionId: string; title: string; guess: string; elapsedMs: number },
): QuizAnswer {
  const { correct, matchPercent } = guessJudge(given.guess, title)
  // Both conditions are needed: with the choices seen, a right answer at 29,999 ms still scores 1,
  // and at 30,000 ms it scores 0.5.
  const isFromChoices = choicesSeen.includes(given.questionId) && given.elapsedMs >= CHOICES_AFTER_MS
  const score = correct ? (isFromChoices ? 0.5 : 1) : 0
  return { ...given, submitted: true, expectedTitle: title, correct, matchPercent, score }
}

export function questionAnswer(call: ServiceCall, attempt: StoredQuizAttempt): QuizAnswer {
  const { body, store } = call
  const questionId = body.textRequired('questionId')
  const { title } = questionOf(call, attempt, questionId)
  // After a lost connection the program sends the same answer again; it must not count twice.
  const known = attempt.answers.find((answer) => answer.questionId === questionId)
  // This comes before the test for a finished quiz, so a repeated answer still gets its stored
  // result after the end.
  if (known) return known
  if (attempt.isFinished) throw new Refusal(400, 'This quiz is finished')
  const elapsedSent = body.number('elapsedMs') ?? 0
  if (!Number.isInteger(elapsedSent)) throw new Refusal(400, 'elapsedMs must be a whole number')
  // Times outside the limit are cut, not refused: with a limit of 60,000, a sent 75,000 counts as
  // 60,000 and -5 as 0.
  const elapsedMs = Math.max(0, Math.min(attempt.timeLimitMs, elapsedSent))
  const answer = answerJudge(attempt, { questionId, title, guess: body.text('guess') ?? '', elapsedMs })
  // `checkOnly` tests a guess while the player is still typing, so a wrong one must not reveal the title.
  if (body.flag('checkOnly')) return { ...answer, submitted: false, expectedTitle: answer.correct ? title : '' }
  // Checks have returned by now, so just a final answer is added to the attempt.
  store.change('quizAttempt', attempt, { answers: [...attempt.answers, answer] })
  return answer
}

/**
 * Can be called at any stage of the attempt. Scores are summed over the given answers but divided
 * by the number of questions, so an open question counts as 0: six full answers and one half in a
 * quiz of eight give 100 * 6.5 / 8 = 81.25.
 */
export function resultRecord(call: ServiceCall, attempt: StoredQuizAttempt): QuizResult {
  const { questions, answers, systemCode, unlocksAwarded } = attempt
  const games = new Map(
    call.store.find('game', { id: questions.map((question) => question.gameId) }).map((game) => [game.id, game]),
  )
  const sum = (value: (answer: QuizAnswer) => number) => answers.reduce((total, answer) => total + value(answer), 0)
  return {
    attemptId: attempt.id,
    systemCode,
    questionCount: questions.length,
    correctCount: answers.filter((answer) => answer.correct).length,
    totalScore: (100 * sum((answer) => answer.score)) / questions.length,
    totalElapsedMs: sum((answer) => answer.elapsedMs),
    unlocksAwarded,
    answers: questions.map(({ id: questionId, trackId, gameId }) => {
      const game = games.get(gameId)
      // Stands in for a question that was never answered. The expected title is still shown for
      // it.
      const open = { guess: '', submitted: false, correct: false, matchPercent: 0, score: 0, elapsedMs: 0 }
      const answer = answers.find((candidate) => candidate.questionId === questionId)
      return {
        ...(answer ?? { questionId, expectedTitle: game?.title ?? '', ...open }),
        screenshotUrl: screenshotOf(call, gameId),
        systemCode: game?.systemCode ?? systemCode,
        trackFile: soundOf(call, trackId),
      }
    }),
  }
}

export function attemptFinish(call: ServiceCall, attempt: StoredQuizAttempt): QuizResult {
  // Finishing twice gives the stored result again and does not evaluate achievements a second
  // time.
  if (attempt.isFinished) return resultRecord(call, attempt)
  // The end is stored before the achievements are evaluated, because they are handed the store and
  // not this attempt.
  const finished = call.store.change('quizAttempt', attempt, { isFinished: true })
  const unlocksAwarded = achievementsEvaluate(call.store, call.account.id, call.now)
  // The number of unlocks is known only now, so it takes a second change, made on the record that
  // the first one returned.
  return resultRecord(call, call.store.change('quizAttempt', finished, { unlocksAwarded }))
}
