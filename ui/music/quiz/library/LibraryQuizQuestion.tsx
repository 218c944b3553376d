import { useEffect, useEffectEvent } from 'react'
import { QuizReveal } from '../reveal/QuizReveal'
import type { QuizQuestionState } from '../session/MusicQuizStore'
import { QUIZ_LIVE_CHECK_ENABLED } from '../session/quizConstants'
import { quizLog } from '../session/quizLog'
import type { useMusicQuiz } from '../session/useMusicQuiz'
import { useQuestionClock } from '../session/useQuestionClock'
import { useQuestionSound } from '../session/useQuestionSound'
import { QuizChoicePanel } from './QuizChoicePanel'
import { QuizGuessPanel } from './QuizGuessPanel'
import { QuizTimerPanel } from './QuizTimerPanel'
import { quizVerdictOf } from './quizVerdict'
import './quiz.css'

const LIVE_CHECK_DELAY_MS = 220
const LIVE_CHECK_MIN_CHARS = 2

interface LibraryQuizQuestionProps {
  quiz: ReturnType<typeof useMusicQuiz>
  current: QuizQuestionState
  onNext: () => void
}

/** One question. It gets the question's id as its key, so everything begins anew with the next one. */
export function LibraryQuizQuestion({ quiz, current, onNext }: LibraryQuizQuestionProps) {
  const { timeLimitMs, submitAnswer, isBusy } = quiz
  const { question, submitted, guess } = current
  const clock = useQuestionClock(current, timeLimitMs, () => void submitAnswer(timeLimitMs, { guessOverride: '' }))
  const { hasFailed } = useQuestionSound(question.trackFile, (seconds) => {
    if (seconds * 1000 >= timeLimitMs) clock.timeOut()
  })
  useLiveCheck(guess, !submitted && !isBusy, () => void quiz.checkAnswer(clock.elapsedNow()))
  const answer = (guessOverride: string) => void submitAnswer(clock.elapsedNow(), { guessOverride })
  return (
    <div className="quiz-question">
      <div className="min-w-0">
        <div className="quiz-picture-frame">
          <QuizReveal
            embedded
            questionId={question.id}
            screenshotUrl={question.screenshotUrl}
            previewVideoUrl={question.previewVideoUrl}
            elapsedMs={submitted ? timeLimitMs : clock.elapsedMs}
            timeLimitMs={timeLimitMs}
            showTitleOverlay={submitted}
            gameTitle={current.expectedTitle}
          />
        </div>
        {hasFailed && !submitted && (
          <p role="status" className="mt-3 text-compact">
            This tune cannot be played. The picture still helps.
          </p>
        )}
      </div>
      <div className="quiz-panels">
        <QuizTimerPanel
          remainingMs={Math.max(0, timeLimitMs - clock.elapsedMs)}
          totalMs={timeLimitMs}
          streak={quiz.streak}
        />
        <QuizGuessPanel
          current={current}
          verdict={quizVerdictOf(current, timeLimitMs)}
          quizCode={quiz.selectedQuizCode}
          editionId={quiz.editionId}
          isBusy={isBusy}
          isLastQuestion={quiz.isLastQuestion}
          onGuessChange={quiz.currentGuessSet}
          onSubmit={() => void submitAnswer(clock.elapsedNow())}
          onGiveUp={() => {
            quizLog('ui:skipClicked', { questionId: question.id })
            answer('')
          }}
          onNext={onNext}
        />
        {!submitted && (
          <QuizChoicePanel
            current={current}
            attemptId={quiz.attemptId}
            elapsedMs={clock.elapsedMs}
            isBusy={isBusy}
            onPick={(title) => {
              quizLog('ui:mcPicked', { questionId: question.id, titleLen: title.length })
              answer(title)
            }}
          />
        )}
      </div>
    </div>
  )
}

/** Has the guess judged while the player types, where that is switched on. */
export function useLiveCheck(guess: string, isOpen: boolean, check: () => void, isEnabled = QUIZ_LIVE_CHECK_ENABLED) {
  const onPause = useEffectEvent(check)
  const isWanted = isEnabled && isOpen && guess.trim().length >= LIVE_CHECK_MIN_CHARS
  // biome-ignore lint/correctness/useExhaustiveDependencies: every change of the guess begins the pause anew.
  useEffect(() => {
    if (!isWanted) return
    const timer = setTimeout(() => onPause(), LIVE_CHECK_DELAY_MS)
    return () => clearTimeout(timer)
  }, [isWanted, guess])
}
