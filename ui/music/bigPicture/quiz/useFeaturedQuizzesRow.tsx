import { useMemo, useRef } from 'react'
import type { DashboardRow } from '../../../bigPictureKit/DashboardRow'
import { toastError } from '../../../kit/AppToasts'
import { editionCardLook } from '../../quiz/editions/editionCardLook'
import { useQuizEditionOpen } from '../../quiz/editions/useQuizEditionOpen'
import { useQuizEditions } from '../../quiz/editions/useQuizEditions'
import { QuizHubEditionCard } from './quizHubCards'

const CARD = { width: 380, height: 180 }

/** The dashboard's row with the quizzes of the day and the week. */
export function useFeaturedQuizzesRow(): DashboardRow {
  const { editions, loading, error } = useQuizEditions()
  const { open, busyKind } = useQuizEditionOpen('bigPicture', toastError)
  const latestOpen = useRef(open)
  latestOpen.current = open
  // The list is a new one with every render, and the row must stay the same while nothing of it changes.
  const key = JSON.stringify(editions)
  // biome-ignore lint/correctness/useExhaustiveDependencies: `key` stands for the editions.
  return useMemo(() => {
    const eligible = editions.filter((edition) => edition.eligible)
    return {
      id: 'musicFeaturedQuizzes',
      title: 'Featured Quizzes',
      isShown: loading || eligible.length > 0 || error !== null,
      isLoading: loading,
      error: error ?? undefined,
      cardWidth: CARD.width,
      cardHeight: CARD.height,
      itemCount: eligible.length,
      loadingCount: 3,
      contextLabel: 'more quizzes',
      renderCard: (index, isHighlighted) => {
        const edition = eligible[index]!
        return (
          <QuizHubEditionCard
            key={edition.kind}
            edition={edition}
            status={editionCardLook(edition).status}
            isHighlighted={isHighlighted}
            isBusy={busyKind === edition.kind}
            style={CARD}
          />
        )
      },
      itemOpen: (index) => latestOpen.current(eligible[index]!),
    }
  }, [key, loading, error, busyKind])
}
