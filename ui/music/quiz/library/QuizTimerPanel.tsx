import { ProgressRing } from './ProgressRing'

/** Below this share of the time, the seconds turn red. */
const SHARE_LATE = 0.2

interface QuizTimerPanelProps {
  remainingMs: number
  totalMs: number
  streak: number
}

export function QuizTimerPanel({ remainingMs, totalMs, streak }: QuizTimerPanelProps) {
  const share = Math.min(1, Math.max(0, remainingMs / Math.max(1, totalMs)))
  return (
    <section className="kit-card quiz-panel" aria-label="Time Remaining">
      <header className="quiz-panel-header">
        <h2>Time Remaining</h2>
        <span>Accuracy scoring</span>
      </header>
      <div className="flex items-center gap-4">
        <ProgressRing size={96} radius={40} strokeWidth={6} share={share}>
          <b role="timer" className="quiz-seconds" data-late={share <= SHARE_LATE || undefined}>
            {Math.ceil(Math.max(0, remainingMs) / 1000)}
          </b>
        </ProgressRing>
        <dl className="quiz-facts flex-1">
          <dt>Correct answer</dt>
          <dd>+1</dd>
          <dt>Current streak</dt>
          <dd className="whitespace-nowrap">{streak} correct</dd>
        </dl>
      </div>
      <div className="quiz-bar">
        <span style={{ width: `${share * 100}%` }} />
      </div>
    </section>
  )
}
