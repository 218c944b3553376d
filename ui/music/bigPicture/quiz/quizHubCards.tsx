/*
 * Draws the two kinds of card from which a quiz is chosen on the television: one for an edition
 * and one for a game system. Both get their data and highlight from outside and handle no input
 * themselves, so the surrounding screen decides what a press does. The edition card derives one
 * state from the edition, which sets both its `data-state` for the styles and the word of its
 * action hint. Its status line comes ready-made from the caller, as different places word it
 * differently.
 */
import type { CSSProperties } from 'react'
import { countText } from '../../../../common/countText'
import type { MusicQuizSummary } from '../../../../common/records'
import { CardShine } from '../../../bigPictureKit/CardShine'
import { GamepadButton } from '../../../input/inputConfig'
import { CoverPicture } from '../../../kit/covers/CoverPicture'
import { ActionHint } from '../../../kit/hints/ActionHint'
import { quizEditionKindLabel } from '../../quiz/editions/editionCardLook'
import type { QuizEdition } from '../../quiz/editions/quizEditions'
import { quizTitleInitials } from '../../quiz/session/quizTitleInitials'
import '../../quiz/editions/editions.css'
import './bigPictureQuiz.css'

interface QuizHubEditionCardProps {
  edition: QuizEdition
  /**
   * The finished line of text, shown as it is.
   */
  status: string
  isHighlighted: boolean
  /** It is being opened. */
  isBusy: boolean
  /** "In progress" has a word of its own where the quiz is chosen. */
  resumeLabel?: string
  /**
   * Lets a row give the card a fixed size; without it the size is left to the style sheet.
   */
  style?: CSSProperties
}

/**
 * The order matters: loading and failure win over whatever attempt the edition carries. A
 * completed attempt counts as "completed" only while the edition is eligible, whereas an attempt
 * in progress counts as "open" either way.
 */
const editionStateOf = ({ eligible, loading, loadError, attempt }: QuizEdition) => {
  if (loading) return 'loading'
  if (loadError !== null) return 'failed'
  return eligible && attempt?.status === 'COMPLETED' ? 'completed' : attempt?.status === 'IN_PROGRESS' ? 'open' : 'new'
}

export function QuizHubEditionCard({
  edition,
  status,
  isHighlighted,
  isBusy,
  resumeLabel = 'Play',
  style,
}: QuizHubEditionCardProps) {
  const { kind, title, description, questionCount } = edition
  const state = editionStateOf(edition)
  // `isBusy` comes first, so the card reads "Loading…" while it opens, whatever its state. The
  // word shows up just on a highlighted card of an eligible edition.
  const action = isBusy ? 'Loading…' : state === 'completed' ? 'Results' : state === 'open' ? resumeLabel : 'Play'
  // `||` and not `??`, so that an empty description also gives way to "mixed systems".
  const about = kind === 'personal' ? 'from your games' : description || 'mixed systems'
  return (
    <article
      className="bp-quiz-edition quiz-tone"
      data-kind={kind}
      data-state={state}
      data-highlighted={isHighlighted || undefined}
      aria-label={title}
      style={style}
    >
      <span className="bp-chip">{quizEditionKindLabel(kind)}</span>
      <h2>{title}</h2>
      <p>
        {countText(questionCount, 'track')} · {about}
      </p>
      <span className="bp-quiz-progress" aria-hidden />
      <p className="bp-quiz-status">{status}</p>
      {edition.eligible && isHighlighted && (
        <span className="bp-quiz-action">
          <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label={action} variant="select" />
        </span>
      )}
    </article>
  )
}

interface QuizHubSystemCardProps {
  quiz: MusicQuizSummary
  isSelected: boolean
  isHighlighted: boolean
}

/**
 * The number of tracks is checked by type, so a count of 0 still gets its chip while a missing one
 * gets none. The title's initials are the placeholder for the cover. `isHighlighted || undefined`
 * drops the attribute when false, where React would otherwise write `data-highlighted="false"`.
 */
export const QuizHubSystemCard = ({ quiz, isSelected, isHighlighted }: QuizHubSystemCardProps) => (
  <article className="bp-quiz-system" data-highlighted={isHighlighted || undefined} aria-label={quiz.title}>
    <div className="bp-quiz-cover">
      <CoverPicture source={quiz.urlFrontCover?.trim()} placeholder={<span>{quizTitleInitials(quiz.title)}</span>} />
      {typeof quiz.eligibleTrackCount === 'number' && (
        <span className="bp-chip">{countText(quiz.eligibleTrackCount, 'track')}</span>
      )}
      <CardShine isActive={isHighlighted} />
    </div>
    <h2 className="truncate">{quiz.title}</h2>
    <p>{isSelected ? 'Selected' : 'Not played yet'}</p>
  </article>
)
