/**
 * Turns a quiz's accuracy in percent into a rank and a line of praise. The thresholds stand in one
 * table from high to low, and each row points by `step` into the ladder of names, so a letter and
 * its name are chosen together. The threshold of the next rank is read from the row above the one
 * that matched.
 */
export interface QuizRank {
  letter: string
  name: string
  /** In percent; null at the top. */
  nextThreshold: number | null
  /** Its step of the ladder. */
  step: number
}

/**
 * Ordered from lowest to highest, because `step` is an index into it.
 */
export const QUIZ_RANK_LADDER = ['Novice', 'Apprentice', 'Adept', 'Master', 'Grandmaster'] as const

/**
 * Must stay in falling order, since the first row that fits wins. D and E share step 0, so both
 * are called Novice although their letters differ.
 */
const ranks = [
  { from: 90, letter: 'S', step: 4 },
  { from: 80, letter: 'A', step: 3 },
  { from: 65, letter: 'B', step: 2 },
  { from: 50, letter: 'C', step: 1 },
  { from: 35, letter: 'D', step: 0 },
  { from: 0, letter: 'E', step: 0 },
]

/**
 * For 79 the first fitting row is the third, B from 65; the row before it gives 80 as the next
 * threshold. The accuracy must be 0 or more, as no row fits below that.
 */
export function quizRankFor(accuracy: number): QuizRank {
  const at = ranks.findIndex(({ from }) => accuracy >= from)
  const { letter, step } = ranks[at]!
  return { letter, name: QUIZ_RANK_LADDER[step]!, nextThreshold: ranks[at - 1]?.from ?? null, step }
}

/**
 * Both borders are inclusive: 80 gets the first text and 50 the second.
 */
export function quizAccuracyText(accuracy: number): string {
  if (accuracy >= 80) return 'Excellent soundtrack recognition and consistent answers.'
  if (accuracy >= 50) return 'Solid ear for game music. Keep sharpening the tougher tracks.'
  return 'Keep listening and build your soundtrack memory.'
}
