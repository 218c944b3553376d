import { countText } from '../../../../common/countText'

export interface QuizSessionRank {
  minAccuracyPct: number
  letter: string
  name: string
  tier: string
}

const rank = (minAccuracyPct: number, letter: string, name: string): QuizSessionRank => ({
  minAccuracyPct,
  letter,
  name,
  tier: `${letter} SESSION RANK`,
})

/** The highest first. */
export const QUIZ_SESSION_RANKS: readonly QuizSessionRank[] = [
  rank(90, 'S', 'Shogun Listener'),
  rank(80, 'A', 'Master Curator'),
  rank(65, 'B', 'Sound Hunter'),
  rank(50, 'C', 'Sound Explorer'),
  rank(35, 'D', 'Apprentice Listener'),
  rank(0, 'E', 'Novice'),
]

export function quizSessionRankOf(accuracy: number): { rank: QuizSessionRank; progressText: string } {
  const reached = QUIZ_SESSION_RANKS.findIndex(({ minAccuracyPct }) => minAccuracyPct <= accuracy)
  const at = reached < 0 ? QUIZ_SESSION_RANKS.length - 1 : reached
  const next = QUIZ_SESSION_RANKS[at - 1]
  const progressText = next
    ? `${countText(next.minAccuracyPct - accuracy, 'percentage point')} to rank ${next.letter}`
    : 'Top rank reached'
  return { rank: QUIZ_SESSION_RANKS[at]!, progressText }
}
