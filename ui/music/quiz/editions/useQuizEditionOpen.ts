import { useRef, useState } from 'react'
import { useIsShown } from '../../../kit/useIsShown'
import { accountGuard } from '../../../state/account/accountStores'
import { answerWithin } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import { useHistoryNavigate } from '../../../state/navigation/useHistoryNavigate'
import { useMusicQuizStore } from '../session/MusicQuizStore'
import { quizApiErrorMessage } from '../session/quizApiErrorMessage'
import {
  QUIZ_EDITION_ROUTE_KEYS,
  type QuizEditionKind,
  type QuizRoutesVariant,
  quizRouteHref,
  quizRoutesFor,
} from '../session/quizRoutes'
import { useMusicStop } from '../session/useMusicStop'
import type { QuizEdition } from './quizEditions'
import { quizEditionsForget } from './quizEditionsLoader'

const starters = {
  daily: 'musicQuizEditionDailyStart',
  weekly: 'musicQuizEditionWeeklyStart',
  personal: 'musicQuizEditionPersonalWeeklyStart',
} as const

/** Starts or continues an edition, or opens the results of one that is completed. The music stops once that works. */
async function quizEditionOpen(
  { kind, attempt, editionId }: QuizEdition,
  musicStop: () => void,
  isShown: () => boolean,
): Promise<boolean> {
  const isCurrentAccount = accountGuard()
  // When the player has left the screen or signed out meanwhile, the quiz does not open and his music goes on.
  const isWanted = () => isCurrentAccount() && isShown()
  const { quizStart, resultsOpen } = useMusicQuizStore.getState()
  const routeKey = QUIZ_EDITION_ROUTE_KEYS[kind]
  const answerGet = async <Answer>(request: Promise<Answer>) => {
    const answer = await answerWithin(request)
    const failureText = quizApiErrorMessage(answer)
    if (failureText !== null) throw new Error(failureText)
    return answer as Exclude<Answer, { error: unknown } | { statusCode: number }>
  }
  if (attempt?.status === 'COMPLETED' && attempt.attemptId) {
    const results = await answerGet(ipc.apiVantor.musicQuizResultsGet(attempt.attemptId))
    if (!isWanted()) return false
    musicStop()
    resultsOpen(results, { routeKey, editionId })
    return true
  }
  const started = await answerGet(ipc.apiVantor[starters[kind]]())
  if (!isWanted()) return false
  musicStop()
  quizEditionsForget()
  quizStart(started, { routeKey, editionId: started.editionId })
  return true
}

/**
 * For screens with edition cards: the kind that is being opened, why the last one was not, and what opens one. A screen
 * without a place for the failure gets it by `onFailure`.
 */
export function useQuizEditionOpen(variant: QuizRoutesVariant, onFailure?: (text: string) => void) {
  const { navigate } = useHistoryNavigate()
  const musicStop = useMusicStop()
  const isShown = useIsShown()
  const [busyKind, setBusyKind] = useState<QuizEditionKind | null>(null)
  const [startError, setStartError] = useState<string | null>(null)
  const isOpening = useRef(false)
  const open = async (edition: QuizEdition) => {
    if (isOpening.current) return
    isOpening.current = true
    setBusyKind(edition.kind)
    setStartError(null)
    try {
      const isOpen = await quizEditionOpen(edition, musicStop, isShown)
      if (isOpen) navigate(quizRouteHref(quizRoutesFor(variant).quizRouteBase, QUIZ_EDITION_ROUTE_KEYS[edition.kind]))
    } catch (error) {
      const text = ipcErrorMessage(error)
      setStartError(text)
      onFailure?.(text)
    } finally {
      isOpening.current = false
      setBusyKind(null)
    }
  }
  return { busyKind, startError, open: (edition: QuizEdition) => void open(edition) }
}
