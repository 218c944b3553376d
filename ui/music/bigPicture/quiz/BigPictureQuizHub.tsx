import { type ReactNode, useRef } from 'react'
import { nounOf } from '../../../../common/countText'
import { BigPictureMessage } from '../../../bigPictureKit/BigPictureMessage'
import { ControllerHintBar } from '../../../bigPictureKit/ControllerHintBar'
import { BigPicturePageHeader, BigPictureSectionTitle } from '../../../bigPictureKit/headings'
import { loadingCards } from '../../../bigPictureKit/RowTrack'
import { scrollArea } from '../../../bigPictureKit/scrollArea'
import { gridMoves, isGridMove } from '../../../bigPictureKit/useGridNavigation'
import { useLiveState } from '../../../bigPictureKit/useLiveState'
import { useScreenInput } from '../../../bigPictureKit/useScreenInput'
import { useSelectedIndex } from '../../../bigPictureKit/useSelectedIndex'
import { useSelectionFollow } from '../../../bigPictureKit/useSelectionFollow'
import type { InputAction } from '../../../input/InputBus'
import { formatNumber } from '../../../kit/format/formatters'
import { Spinner } from '../../../kit/Spinner'
import { useBigPictureSubPage } from '../../../state/bigPicture/useBigPictureSubPage'
import { useHistoryNavigate } from '../../../state/navigation/useHistoryNavigate'
import { useQuizEditionOpen } from '../../quiz/editions/useQuizEditionOpen'
import { useQuizEditions } from '../../quiz/editions/useQuizEditions'
import { quizRouteHref, quizRoutesFor } from '../../quiz/session/quizRoutes'
import { useMusicQuiz, useMusicQuizzes } from '../../quiz/session/useMusicQuiz'
import { QuizHubEditionCard, QuizHubSystemCard } from './quizHubCards'
import { quizHubEditionStatusText } from './quizHubEditionStatusText'
import './bigPictureQuiz.css'

type QuizHubZone = 'editions' | 'systems'

const COLUMNS = { editions: 3, systems: 6 }
const LOADING = { editions: 3, systems: 12 }
/** How many systems L1 and R1 skip. */
const PAGE = 3 * COLUMNS.systems

interface BigPictureQuizHubProps {
  /** Without header and hints of its own. */
  embedInMusicTab?: boolean
  /** "Back" and the triggers are for the page around it. */
  deferBackNavigation?: boolean
}

/** Where a quiz is chosen on the television. */
export function BigPictureQuizHub({ embedInMusicTab = false, deferBackNavigation = false }: BigPictureQuizHubProps) {
  const { editions: allEditions, loading: editionsLoading, error: editionsError } = useQuizEditions()
  const editions = allEditions.filter(({ eligible }) => eligible)
  const { quizzes, quizzesLoading, quizzesError } = useMusicQuizzes()
  const { busyKind, startError, open } = useQuizEditionOpen('bigPicture')
  const quiz = useMusicQuiz()
  const { navigate } = useHistoryNavigate()
  const { handleSubPageInput } = useBigPictureSubPage()

  const counts = {
    editions: editionsLoading ? LOADING.editions : editions.length,
    systems: quizzesLoading ? LOADING.systems : quizzes.length,
  }
  const [zoneChosen, zoneSet, zoneGet] = useLiveState<QuizHubZone>('editions')
  const [editionIndex, editionSelect, editionGet] = useSelectedIndex(counts.editions)
  const [systemIndex, systemSelect, systemGet] = useSelectedIndex(counts.systems)
  const zoneOf = (chosen: QuizHubZone) => (counts.editions === 0 && counts.systems > 0 ? 'systems' : chosen)
  const zone = zoneOf(zoneChosen)

  const systemStart = async (index: number) => {
    const chosen = quizzes[index]
    if (!chosen || quiz.isBusy) return
    quiz.quizCodeSet(chosen.code)
    const attempt = await quiz.beginQuizSession(chosen.code)
    if (attempt?.attemptId && attempt.systemCode)
      navigate(quizRouteHref(quizRoutesFor('bigPicture').quizRouteBase, attempt.systemCode))
  }
  const editionsAction = (action: InputAction): boolean => {
    const index = editionGet()
    if (isGridMove(action)) {
      const next = gridMoves(COLUMNS.editions, counts.editions)[action](index)
      if (next >= 0) editionSelect(next)
      else if (action === 'moveDown' && counts.systems > 0) {
        zoneSet('systems')
        systemSelect(0)
      }
      return true
    }
    if (action !== 'confirm') return false
    const edition = editions[index]
    if (edition && !editionsLoading) open(edition)
    return true
  }
  const systemsAction = (action: InputAction): boolean => {
    const index = systemGet()
    if (isGridMove(action)) {
      const next = gridMoves(COLUMNS.systems, counts.systems)[action](index)
      if (next >= 0) systemSelect(next)
      else if (action === 'moveUp' && counts.editions > 0) zoneSet('editions')
    } else if (action === 'tabPrev') systemSelect(Math.max(0, index - PAGE))
    else if (action === 'tabNext') systemSelect(Math.max(0, Math.min(counts.systems - 1, index + PAGE)))
    else if (action === 'confirm') void systemStart(index)
    else return false
    return true
  }
  useScreenInput((action) => {
    if (!deferBackNavigation && handleSubPageInput(action)) return true
    return zoneOf(zoneGet()) === 'editions' ? editionsAction(action) : systemsAction(action)
  })

  const areaRef = useRef<HTMLDivElement>(null)
  useSelectionFollow(areaRef, {
    sectionId: zone,
    index: zone === 'editions' ? editionIndex : systemIndex,
    columns: COLUMNS[zone],
    isFirstSection: zone === 'editions',
  })

  const error = startError ?? editionsError ?? quiz.error ?? quizzesError
  const isFailed = error !== null && counts.editions + counts.systems === 0
  const trackPool = quizzes.reduce((sum, { eligibleTrackCount }) => sum + (eligibleTrackCount ?? 0), 0)
  return (
    <>
      {!embedInMusicTab && (
        <BigPicturePageHeader
          title="Music"
          titleAccent="Quiz"
          stats={
            isFailed
              ? []
              : [
                  { value: editions.length, label: 'Featured' },
                  { value: quizzes.length, label: nounOf(quizzes.length, 'System') },
                  { value: formatNumber(trackPool), label: 'Track pool' },
                ]
          }
        />
      )}
      {editionsLoading && quizzesLoading ? (
        <Spinner size={48} className="flex-1" />
      ) : isFailed ? (
        <BigPictureMessage isFailure title="The quizzes could not be loaded" text={error} />
      ) : (
        <div {...scrollArea} ref={areaRef} className="bp-quiz-hub">
          {error && (
            <p role="alert" className="bp-banner">
              {error}
            </p>
          )}
          {counts.editions > 0 && (
            <HubSection zone="editions" title="Featured" meta="Resets daily · shared leaderboard">
              {editionsLoading
                ? loadingCards({ count: LOADING.editions, height: 250 })
                : editions.map((edition, index) => (
                    <QuizHubEditionCard
                      key={edition.kind}
                      edition={edition}
                      status={quizHubEditionStatusText(edition)}
                      resumeLabel="Resume"
                      isHighlighted={zone === 'editions' && index === editionIndex}
                      isBusy={busyKind === edition.kind}
                    />
                  ))}
            </HubSection>
          )}
          {counts.systems > 0 && (
            <HubSection zone="systems" title="Free play by system" meta="Random tracks · no leaderboard">
              {quizzesLoading
                ? loadingCards({ count: LOADING.systems, aspectRatio: '3 / 4' })
                : quizzes.map((summary, index) => (
                    <QuizHubSystemCard
                      key={summary.code}
                      quiz={summary}
                      isSelected={summary.code === quiz.selectedQuizCode}
                      isHighlighted={zone === 'systems' && index === systemIndex}
                    />
                  ))}
            </HubSection>
          )}
          {!quizzesLoading && quizzesError === null && quizzes.length === 0 && (
            <BigPictureMessage title="No system quizzes are available yet." />
          )}
        </div>
      )}
      {!embedInMusicTab && <ControllerHintBar hideSortFilter l2R2Label="Switch system" />}
    </>
  )
}

interface HubSectionProps {
  zone: QuizHubZone
  title: string
  meta: string
  children: ReactNode
}

const HubSection = ({ zone, title, meta, children }: HubSectionProps) => (
  <section data-section={zone} aria-label={title}>
    <BigPictureSectionTitle title={title} meta={meta} />
    <div className="bp-quiz-cards">{children}</div>
  </section>
)

export const BigPictureQuizPage = () => <BigPictureQuizHub />
