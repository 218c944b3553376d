import { Lock } from 'lucide-react'
import type { Id } from '../../../../common/records'
import type { QuizQuestionState } from '../session/MusicQuizStore'
import { QUIZ_MC_UNLOCK_MS } from '../session/quizConstants'
import { useQuizChoices } from '../session/useQuizChoices'

interface QuizChoicePanelProps {
  current: QuizQuestionState
  attemptId: Id | null
  elapsedMs: number
  isBusy: boolean
  onPick: (title: string) => void
}

/** Titles to choose from, for half a point, once half a minute has passed. */
export function QuizChoicePanel({ current, attemptId, elapsedMs, isBusy, onPick }: QuizChoicePanelProps) {
  const isUnlocked = elapsedMs >= QUIZ_MC_UNLOCK_MS
  const { isLoading, error } = useQuizChoices(attemptId, current, isUnlocked)
  const secondsLeft = Math.max(0, Math.ceil((QUIZ_MC_UNLOCK_MS - elapsedMs) / 1000))
  return (
    <section className="kit-card quiz-panel" aria-label="Multiple choice">
      <header className="quiz-panel-header">
        <h2>Multiple choice</h2>
      </header>
      {!isUnlocked ? (
        <p className="flex items-center gap-2">
          <Lock size={14} aria-hidden /> Unlocks in {secondsLeft}s
        </p>
      ) : current.mcChoices ? (
        <div className="flex flex-col gap-2">
          {current.mcChoices.map(({ title }) => (
            <button
              key={title}
              type="button"
              className="quiz-choice"
              disabled={current.submitted || isBusy}
              onClick={() => onPick(title)}
            >
              {title}
            </button>
          ))}
        </div>
      ) : isLoading ? (
        <p>Loading choices…</p>
      ) : error ? (
        <p role="status">{error}</p>
      ) : (
        !isBusy && <p>No choices available yet — try advancing the clip or submitting a typed guess.</p>
      )}
    </section>
  )
}
