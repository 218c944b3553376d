/*
 * Turns an edition into one line of text by checking loading, failure and eligibility before the
 * attempt, so that an earlier condition hides the later ones.
 */
import type { QuizEdition } from '../../quiz/editions/quizEditions'

/** Where the player stands with an edition. */
export function quizHubEditionStatusText(edition: QuizEdition): string {
  const { loading, loadError, eligible, ineligibleReason, attempt, questionCount } = edition
  if (loading) return 'Loading edition…'
  if (loadError !== null) return loadError
  if (!eligible) return ineligibleReason ?? ''
  // With 7 correct answers, no `answersTotal`, a `questionCount` of 10 and a score of 70 this
  // gives "Completed · 7/10 · 70%".
  if (attempt?.status === 'COMPLETED' && attempt.score !== null) {
    const total = attempt.answersTotal ?? questionCount ?? 0
    return `Completed · ${attempt.answersCorrect ?? 0}/${total} · ${attempt.score}%`
  }
  return attempt?.status === 'IN_PROGRESS' ? 'In progress · resume quiz' : 'New · not played'
}
