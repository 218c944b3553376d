import { Check, LoaderCircle, Lock, type LucideIcon, Play } from 'lucide-react'
import { AlertBox } from '../../../kit/AlertBox'
import type { QuizRoutesVariant } from '../session/quizRoutes'
import { editionCardLook, quizEditionKindLabel } from './editionCardLook'
import type { QuizEdition } from './quizEditions'
import { useQuizEditionOpen } from './useQuizEditionOpen'
import { useQuizEditions } from './useQuizEditions'
import './editions.css'

interface FeaturedQuizzesProps {
  /** Where the quizzes open. */
  navigationMode?: QuizRoutesVariant
}

/** The quizzes of the day and the week. */
export function FeaturedQuizzes({ navigationMode = 'library' }: FeaturedQuizzesProps) {
  const { editions, loading, error } = useQuizEditions()
  const { busyKind, startError, open } = useQuizEditionOpen(navigationMode)
  return (
    <section aria-label="Featured quizzes">
      {startError && <AlertBox type="error" message={startError} />}
      <h3 className="my-3 font-semibold text-bright text-lg">Featured quizzes</h3>
      {error && !loading && <AlertBox type="error" message={error} />}
      <div className="quiz-editions">
        {editions.map((edition) => (
          <EditionCard
            key={edition.kind}
            edition={edition}
            isStarting={busyKind === edition.kind}
            isDisabled={busyKind !== null}
            onOpen={() => open(edition)}
          />
        ))}
      </div>
    </section>
  )
}

const icons: Record<string, LucideIcon> = { loading: LoaderCircle, completed: Check, playable: Play, locked: Lock }

interface EditionCardProps {
  edition: QuizEdition
  isStarting: boolean
  isDisabled: boolean
  onOpen: () => void
}

function EditionCard({ edition, isStarting, isDisabled, onOpen }: EditionCardProps) {
  const { state, action, status } = editionCardLook(edition, isStarting)
  const Icon = icons[isStarting ? 'loading' : state]!
  return (
    <button
      type="button"
      className="quiz-edition quiz-tone"
      data-kind={edition.kind}
      data-state={state}
      data-failed={edition.loadError !== null || undefined}
      aria-label={`${action}: ${edition.title}`}
      disabled={isDisabled || state !== 'playable'}
      onClick={onOpen}
    >
      <span className="min-w-0 flex-1">
        <span className="quiz-badge">{quizEditionKindLabel(edition.kind)}</span>
        <span className="quiz-edition-title">{edition.title}</span>
        <span className="quiz-edition-status">{status}</span>
      </span>
      <span className="quiz-edition-action" aria-hidden>
        <span className="quiz-edition-icon" data-working={isStarting || state === 'loading' || undefined}>
          <Icon size={18} />
        </span>
        {action}
      </span>
    </button>
  )
}
