import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Navigate, useLocation, useNavigate } from 'react-router'
import { countText } from '../../../../common/countText'
import { AlertBox } from '../../../kit/AlertBox'
import { ActionButton } from '../../../kit/ComponentKit'
import { CoverPicture } from '../../../kit/covers/CoverPicture'
import { useNavHistoryStore } from '../../../state/navigation/NavHistoryStore'
import { DASHBOARD } from '../../../state/navigation/useBackGo'
import { type BackState, useHistoryNavigate } from '../../../state/navigation/useHistoryNavigate'
import { FeaturedQuizzes } from '../editions/FeaturedQuizzes'
import { useMusicQuizStore } from '../session/MusicQuizStore'
import { QUIZ_FREE_PLAY_QUESTION_COUNT } from '../session/quizConstants'
import { type QuizRoutesVariant, quizRouteHref, quizRoutesFor } from '../session/quizRoutes'
import { quizTitleInitials } from '../session/quizTitleInitials'
import { useMusicQuiz, useMusicQuizzes } from '../session/useMusicQuiz'
import './quiz.css'

interface MusicQuizSectionProps {
  showHeading?: boolean
  navigationMode?: QuizRoutesVariant
}

/** Where a quiz is chosen. A player with a quiz under way is taken back to it. */
export function MusicQuizSection({ showHeading = true, navigationMode = 'library' }: MusicQuizSectionProps) {
  const stage = useMusicQuizStore((state) => state.stage)
  const quizCode = useMusicQuizStore((state) => (state.attemptId ? state.selectedQuizCode : null))
  const reset = useMusicQuizStore((state) => state.reset)
  const { isBack = false } = (useLocation().state ?? {}) as BackState
  // Only on arrival: a quiz that is started here is under way before its page opens.
  const [isLeft] = useState(isBack && stage === 'quiz')
  useEffect(() => {
    if (stage === 'results') reset()
  }, [stage, reset])
  if (stage === 'quiz' && isLeft) return <BackFurther />
  if (stage === 'quiz' && quizCode)
    return <Navigate to={quizRouteHref(quizRoutesFor(navigationMode).quizRouteBase, quizCode)} replace />
  return <QuizPicker showHeading={showHeading} navigationMode={navigationMode} />
}

/** For a player who has left his quiz by "Back": the list would take him into it again, and "Back" would seem dead. */
function BackFurther() {
  const { back } = useHistoryNavigate()
  const navigateTo = useNavigate()
  const isDone = useRef(false)
  const go = useEffectEvent(() => {
    if (isDone.current) return
    isDone.current = true
    // "Forward" is to lead into the quiz, not to this list.
    if (back()) useNavHistoryStore.getState().popForwardHistory()
    else navigateTo(DASHBOARD, { replace: true })
  })
  useEffect(() => go(), [])
  return null
}

function QuizPicker({ showHeading, navigationMode }: Required<MusicQuizSectionProps>) {
  const { navigate } = useHistoryNavigate()
  const { error, isBusy, selectedQuizCode, beginQuizSession } = useMusicQuiz()
  const start = async () => {
    const attempt = await beginQuizSession()
    if (attempt?.attemptId && attempt.systemCode)
      navigate(quizRouteHref(quizRoutesFor(navigationMode).quizRouteBase, attempt.systemCode))
  }
  return (
    <section aria-label="Music Quiz" className="flex flex-col gap-5 pb-6">
      {showHeading ? (
        <header>
          <h2 className="font-semibold text-bright text-xl">Music Quiz</h2>
          <p className="text-compact text-steel">Guess tracks, build streaks, and review misses.</p>
        </header>
      ) : (
        <h2 className="sr-only">Music Quiz</h2>
      )}
      {error && <AlertBox type="error" message={error} />}
      <FeaturedQuizzes navigationMode={navigationMode} />
      <div>
        <h3 className="font-semibold text-bright text-lg">Free play by system</h3>
        <p className="mb-3 text-compact text-steel">Practice with random tracks from a system playlist.</p>
        <SystemQuizGrid />
        <div className="quiz-start">
          <p>{selectedQuizCode ? 'Ready to start.' : 'Select a quiz to begin.'}</p>
          <ActionButton disabled={!selectedQuizCode || isBusy} onClick={start}>
            Start {QUIZ_FREE_PLAY_QUESTION_COUNT}-Song Quiz
          </ActionButton>
        </div>
      </div>
    </section>
  )
}

function SystemQuizGrid() {
  const { quizzes, quizzesLoading, quizzesError, quizzesRetry } = useMusicQuizzes()
  const selectedQuizCode = useMusicQuizStore((state) => state.selectedQuizCode)
  const isBusy = useMusicQuizStore((state) => state.isBusy)
  const select = useMusicQuizStore((state) => state.quizCodeSet)
  if (quizzesLoading) return <p>Loading system quizzes…</p>
  if (quizzesError !== null)
    return (
      <AlertBox type="error" title="Could not load system quizzes." message={quizzesError}>
        <ActionButton className="mt-3" onClick={quizzesRetry}>
          Try again
        </ActionButton>
      </AlertBox>
    )
  if (quizzes.length === 0) return <p>No system quizzes are available yet.</p>
  return (
    <div className="quiz-systems">
      {quizzes.map(({ code, title, eligibleTrackCount, urlFrontCoverThumb, urlFrontCover }) => (
        <button
          key={code}
          type="button"
          className="quiz-system"
          aria-pressed={code === selectedQuizCode}
          disabled={isBusy}
          onClick={() => select(code)}
        >
          <span className="quiz-system-picture">
            <CoverPicture
              source={urlFrontCoverThumb?.trim() || urlFrontCover?.trim()}
              placeholder={<span>{quizTitleInitials(title)}</span>}
            />
          </span>
          <span className="min-w-0">
            <span className="flex items-center gap-2">
              <b className="truncate text-bright text-sm">{title}</b>
              {code === selectedQuizCode && <span className="quiz-badge">selected</span>}
            </span>
            {typeof eligibleTrackCount === 'number' && (
              <span className="block text-steel">{countText(eligibleTrackCount, 'track')} in pool</span>
            )}
            <span className="mt-1 block">Soundtrack quiz — name the game before time runs out.</span>
          </span>
        </button>
      ))}
    </div>
  )
}
