/*
 * Answers the daily and weekly quiz for the demo player. Each kind in `played` lists how its
 * questions go, the attempt supplies the questions, and answerJudge turns each guess into a stored
 * answer. The account and the games asked about must be in the store.
 */
import { answerJudge } from '../endpoints/music/quizAttempts'
import { type EditionKind, editionAttempt } from '../endpoints/music/quizEditions'
import type { Store } from '../store/Store'

/** What the demo player answered, question by question. */
const answers = {
  right: (title: string) => ({ guess: title, elapsedMs: 14_300 }),
  slow: (title: string) => ({ guess: title, elapsedMs: 41_800 }),
  wrong: () => ({ guess: 'Tetris', elapsedMs: 22_500 }),
  none: () => ({ guess: '', elapsedMs: 60_000 }),
}
type AnswerKind = keyof typeof answers

/**
 * The weekly pattern of six repeats, so its 15 answers are two full rounds and then right, right,
 * slow.
 */
const played: Partial<Record<EditionKind, AnswerKind[]>> = {
  daily: ['right', 'wrong', 'right'],
  weekly: Array.from(
    { length: 15 },
    (_, at) => (['right', 'right', 'slow', 'wrong', 'right', 'none'] as const)[at % 6]!,
  ),
}

/** The quiz of the day is half-way, and that of the week is finished. */
export function quizzesSeed(store: Store, accountId: string, now: Date) {
  for (const [kind, given] of Object.entries(played) as [EditionKind, AnswerKind[]][]) {
    const attempt = editionAttempt({ store, account: store.get('account', accountId)!, now }, kind)
    // An attempt that has answers is left alone, so a quiz the player has begun is not
    // overwritten.
    if (attempt.answers.length > 0) continue
    // Questions beyond the given answers stay open, and the attempt counts as finished only when
    // both numbers agree.
    store.change('quizAttempt', attempt, {
      isFinished: given.length === attempt.questions.length,
      answers: attempt.questions.slice(0, given.length).map(({ id, gameId }, at) => {
        const { title } = store.get('game', gameId)!
        return answerJudge(attempt, { questionId: id, title, ...answers[given[at]!](title) })
      }),
    })
  }
}
