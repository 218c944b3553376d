import { useState } from 'react'
import { Navigate, useNavigate, useParams } from 'react-router'
import { BIG_PICTURE_MUSIC_QUIZ_ROUTE } from '../../../state/bigPicture/BigPictureRoutes'
import { useNavHistoryStore } from '../../../state/navigation/NavHistoryStore'
import { hasQuizSession, useMusicQuizStore } from '../../quiz/session/MusicQuizStore'
import { quizExitHref } from '../../quiz/session/quizRoutes'
import { useMusicQuiz } from '../../quiz/session/useMusicQuiz'
import { QuizConfirmDialog } from './QuizConfirmDialog'
import { QuizQuestionStage } from './QuizQuestionStage'
import { QuizResultsView } from './QuizResultsView'

/** A quiz and its results on the television. Without a session the player goes back to where quizzes are chosen. */
export function QuizPlayScreen() {
  const { quizId = '' } = useParams()
  const hasSession = useMusicQuizStore((state) => hasQuizSession(state, quizId))
  return hasSession ? <QuizPlay quizId={quizId} /> : <Navigate to={hubHref(quizId)} replace />
}

/** Where the player has chosen the quiz: the page of quizzes, or their tab on the page of music. */
function hubHref(quizId: string): string {
  const opener = useNavHistoryStore.getState().history.at(-1)
  return opener === BIG_PICTURE_MUSIC_QUIZ_ROUTE ? opener : quizExitHref('bigPicture', quizId)
}

function QuizPlay({ quizId }: { quizId: string }) {
  const quiz = useMusicQuiz({ stopMusicOnMount: true })
  const navigate = useNavigate()
  const [isEndAsked, setIsEndAsked] = useState(false)
  const [hasEndFailed, setHasEndFailed] = useState(false)
  const finish = async () => {
    setIsEndAsked(false)
    setHasEndFailed(false)
    await quiz.finishQuiz()
    setHasEndFailed(useMusicQuizStore.getState().stage === 'quiz')
  }
  const { stage, current, finalResult, attemptId } = quiz
  if (stage === 'results' && finalResult)
    return (
      <QuizResultsView
        result={finalResult}
        questions={quiz.questions}
        isBusy={quiz.isBusy}
        onRestart={() => void quiz.restartQuizSession(quizId)}
        onLeave={() => navigate(hubHref(quizId))}
      />
    )
  return (
    current && (
      <>
        <QuizQuestionStage
          key={`${attemptId} ${current.question.id}`}
          quiz={quiz}
          current={current}
          onNext={() => (quiz.isLastQuestion ? void finish() : quiz.questionNext())}
          // The service may have forgotten the attempt, which then can never be ended.
          hasEndFailed={hasEndFailed}
          onEnd={() => (hasEndFailed ? quiz.reset() : setIsEndAsked(true))}
        />
        {isEndAsked && (
          <QuizConfirmDialog
            title="End this session?"
            text="Your attempt will be finalized with your current progress."
            confirmLabel="End session"
            isBusy={quiz.isBusy}
            onConfirm={() => void finish()}
            onClose={() => setIsEndAsked(false)}
          />
        )}
      </>
    )
  )
}
