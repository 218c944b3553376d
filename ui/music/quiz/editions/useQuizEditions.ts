import { useMemo } from 'react'
import { useLoadedAll } from '../../../state/loader/useLoaded'
import { useRenewal } from '../../../state/loader/useRenewal'
import {
  type QuizEdition,
  quizEditionDailyNormalize,
  quizEditionFailed,
  quizEditionKinds,
  quizEditionLoading,
  quizEditionPersonalNormalize,
  quizEditionWeeklyNormalize,
} from './quizEditions'
import { quizEditionsLoader } from './quizEditionsLoader'

const normalizers = {
  daily: quizEditionDailyNormalize,
  weekly: quizEditionWeeklyNormalize,
  personal: quizEditionPersonalNormalize,
}

const DAY_MS = 86_400_000

/** By the day that the service names: this computer's clock may already, or still, show another one. */
function dayEndOf(periodKey: string): number {
  const startsAt = Date.parse(`${periodKey}T00:00Z`)
  return (Number.isNaN(startsAt) ? Math.floor(Date.now() / DAY_MS) * DAY_MS : startsAt) + DAY_MS
}

/** The quizzes of the day and the week, in the order daily, weekly, personal. New ones are there at midnight UTC. */
export function useQuizEditions() {
  const { states, retry } = useLoadedAll(quizEditionsLoader, quizEditionKinds)
  const editions = states.map(({ value, error }, at): QuizEdition => {
    const kind = quizEditionKinds[at]!
    if (value !== undefined) return normalizers[kind](value)
    return error === undefined ? quizEditionLoading(kind) : quizEditionFailed(kind, error)
  })
  const today = editions[0]!.periodKey
  const dayEndsAt = useMemo(() => (today ? dayEndOf(today) : null), [today])
  useRenewal(quizEditionsLoader, quizEditionKinds, dayEndsAt)
  const hasFailed = editions.every(({ loadError }) => loadError !== null)
  return {
    editions,
    loading: editions.some(({ loading }) => loading),
    /** Only when none could be loaded; otherwise the cards tell. */
    error: hasFailed ? editions[0]!.loadError : null,
    refresh: retry,
  }
}
