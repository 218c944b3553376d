import { useState } from 'react'
import { Navigate, useParams } from 'react-router'
import { AlertBox } from '../../../kit/AlertBox'
import { Button, PlainButton, SecondaryButton } from '../../../kit/ComponentKit'
import { DialogFrame } from '../../../kit/dialog/DialogFrame'
import { PageCanvas } from '../../../kit/PageCanvas'
import { hasQuizSession, useMusicQuizStore } from '../session/MusicQuizStore'
import { quizExitHref } from '../session/quizRoutes'
import { useMusicQuiz } from '../session/useMusicQuiz'
import { LibraryQuizQuestion } from './LibraryQuizQuestion'
import { LibraryQuizResults } from './LibraryQuizResults'
import { MusicQuizHeader } from './MusicQuizHeader'

/** A quiz and its results. Without a session, as after a reload, the player goes back to where quizzes are chosen. */
export function LibraryQuizSessionPage() {
  const { quizId = '' } = useParams()
  const hasSession = useMusicQuizStore((state) => hasQuizSession(state, quizId))
  return hasSession ? <QuizSession quizId={quizId} /> : <Navigate to={quizExitHref('library', quizId)} replace />
}

function QuizSession({ quizId }: { quizId: string }) {
  const quiz = useMusicQuiz({ stopMusicOnMount: true })
  const [dialog, setDialog] = useState<'end' | 'again' | null>(null)
  const [hasEndFailed, setHasEndFailed] = useState(false)
  const finish = async () => {
    setDialog(null)
    setHasEndFailed(false)
    await quiz.finishQuiz()
    setHasEndFailed(useMusicQuizStore.getState().stage === 'quiz')
  }
  const playAgain = () => {
    setDialog(null)
    void quiz.restartQuizSession(quizId)
  }
  const { stage, current, error, attemptId, finalResult, isBusy } = quiz
  const isQuestionShown = stage === 'quiz' && current !== null
  return (
    <div className="h-full px-6">
      <PageCanvas settingsCanvas bleedRight>
        {isQuestionShown && (
          <MusicQuizHeader
            title="Music Quiz"
            subtitle={quiz.heroSubtitleQuiz}
            subtitleTone="nowPlaying"
            showSessionMeta
            questionCurrent={quiz.currentQuestionIndex + 1}
            questionTotal={quiz.questionCount}
            streak={quiz.streak}
            score={quiz.runningScore}
            onEndSession={() => setDialog('end')}
          />
        )}
        {error && (
          <div className="mb-4">
            <AlertBox type="error" message={error}>
              {hasEndFailed && (
                // The service may have forgotten the attempt, which then can never be ended.
                <PlainButton className="mt-3" disabled={isBusy} onClick={quiz.reset}>
                  Leave without results
                </PlainButton>
              )}
            </AlertBox>
          </div>
        )}
        {isQuestionShown && (
          <LibraryQuizQuestion
            key={`${attemptId} ${current.question.id}`}
            quiz={quiz}
            current={current}
            onNext={() => (quiz.isLastQuestion ? void finish() : quiz.questionNext())}
          />
        )}
        {stage === 'results' && finalResult && (
          <LibraryQuizResults result={finalResult} questions={quiz.questions} onPlayAgain={() => setDialog('again')} />
        )}
      </PageCanvas>
      <DialogFrame
        isOpen={dialog === 'end'}
        onClose={() => setDialog(null)}
        title="End this session?"
        footer={
          <>
            <Button onClick={finish}>End session</Button>
            <SecondaryButton onClick={() => setDialog(null)}>Cancel</SecondaryButton>
          </>
        }
      >
        Your attempt will be finalized with your current progress.
      </DialogFrame>
      <DialogFrame
        isOpen={dialog === 'again'}
        onClose={() => setDialog(null)}
        title="Play this quiz again?"
        footer={
          <>
            <Button disabled={isBusy} onClick={playAgain}>
              Delete and replay
            </Button>
            <SecondaryButton onClick={() => setDialog(null)}>Cancel</SecondaryButton>
          </>
        }
      >
        This will delete your current answers and result, then restart the same quiz.
      </DialogFrame>
    </div>
  )
}
