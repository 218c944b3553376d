/*
 * Sums up a finished quiz for its results: how accurate the player was for each system, and how
 * each answer is judged. Answers are grouped by the system's label and not by its code, then
 * counted, ranked and cut to the first few. The verdict for an answer stands on its own and uses
 * neither the groups nor their order.
 */
import type { QuizResult } from '../../../../common/records'
import { quizSystemLabel } from './quizSystemLabel'

type QuizResultAnswer = QuizResult['answers'][number]

export interface SystemAccuracy {
  name: string
  /**
   * A count, as is `total`; `accuracy` is the rounded percentage of the two.
   */
  correct: number
  total: number
  accuracy: number
}

const SYSTEMS_SHOWN = 4
/** A wrong guess this near the title counts as close. */
const CLOSE_FROM_PERCENT = 70

/** How well the player knows the systems that most questions came from. */
export function accuracyBySystem({ answers, systemCode }: QuizResult): SystemAccuracy[] {
  const groups = new Map<string, QuizResultAnswer[]>()
  for (const answer of answers) {
    // An answer without a system takes that of the quiz, also when its code is an empty string.
    // Codes with the same label, such as GB and GAMEBOY, fall into one group.
    const name = quizSystemLabel(answer.systemCode || systemCode || 'Unknown')
    groups.set(name, [...(groups.get(name) ?? []), answer])
  }
  return [...groups]
    .map(([name, list]) => {
      // At least 1, because a group comes into being with its first answer, so the division below
      // never meets a zero.
      const total = list.length
      const correct = list.filter((answer) => answer.correct).length
      return { name, correct, total, accuracy: Math.round((100 * correct) / total) }
    })
    .sort((a, b) => b.total - a.total || a.name.localeCompare(b.name))
    .slice(0, SYSTEMS_SHOWN)
}

export type AnswerVerdict = 'Correct' | 'Close' | 'Skipped' | 'Missed'

/**
 * The order decides: a correct answer is "Correct" whatever its guess, and a missing or blank
 * guess is "Skipped" before its match is looked at. A missing `matchPercent` counts as 0 and so as
 * "Missed".
 */
export function answerVerdictOf({ correct, guess, matchPercent }: QuizResultAnswer): AnswerVerdict {
  if (correct) return 'Correct'
  if (!guess?.trim()) return 'Skipped'
  return (matchPercent ?? 0) >= CLOSE_FROM_PERCENT ? 'Close' : 'Missed'
}
