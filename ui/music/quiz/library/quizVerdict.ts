import type { QuizQuestionState } from '../session/MusicQuizStore'

export type QuizVerdict = 'Correct' | "Time's up" | 'Skipped' | 'Incorrect'

/** An empty answer this close to the time limit was sent by the clock. */
const TIME_OUT_MARGIN_MS = 250

export function quizVerdictOf(
  { correct, guess, elapsedMs }: Pick<QuizQuestionState, 'correct' | 'guess' | 'elapsedMs'>,
  timeLimitMs: number,
): QuizVerdict {
  if (correct) return 'Correct'
  if (guess.trim()) return 'Incorrect'
  return elapsedMs >= timeLimitMs - TIME_OUT_MARGIN_MS ? "Time's up" : 'Skipped'
}
