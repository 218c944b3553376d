import { countText } from '../../../../common/countText'
import type { QuizEditionKind } from '../session/quizRoutes'
import type { QuizEdition } from './quizEditions'

export const quizEditionKindLabel = (kind: QuizEditionKind): string =>
  ({ daily: 'Daily · Shared', weekly: 'Weekly · Shared', personal: 'Weekly · Your library' })[kind]

interface EditionCardLook {
  state: 'loading' | 'locked' | 'completed' | 'playable'
  /** What a press does. */
  action: string
  status: string
}

/** What the card of an edition says. */
export function editionCardLook(edition: QuizEdition, isStarting = false): EditionCardLook {
  const look = stillLook(edition)
  return isStarting ? { ...look, action: 'Starting…' } : look
}

function stillLook({
  loading,
  eligible,
  loadError,
  ineligibleReason,
  attempt,
  questionCount,
}: QuizEdition): EditionCardLook {
  if (loading) return { state: 'loading', action: 'Loading…', status: 'Loading edition…' }
  if (!eligible) return { state: 'locked', action: 'Locked', status: loadError ?? ineligibleReason ?? '' }
  const toPlay = `${countText(questionCount, 'track')} · name the tune`
  if (attempt?.status === 'COMPLETED') {
    const { score, answersCorrect, answersTotal } = attempt
    const result = `${score}% · ${answersCorrect ?? 0}/${answersTotal ?? questionCount} correct`
    return { state: 'completed', action: 'View results', status: score === null ? toPlay : result }
  }
  return { state: 'playable', action: attempt?.status === 'IN_PROGRESS' ? 'Continue' : 'Play', status: toPlay }
}
