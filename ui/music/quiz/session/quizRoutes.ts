export type QuizEditionKind = 'daily' | 'weekly' | 'personal'

/** In the address of a quiz, where free play has the code of its system. */
export const QUIZ_EDITION_ROUTE_KEYS: Record<QuizEditionKind, string> = {
  daily: 'edition-daily',
  weekly: 'edition-weekly',
  personal: 'edition-personal',
}
export const isQuizEditionRouteKey = (key: string): boolean => Object.values(QUIZ_EDITION_ROUTE_KEYS).includes(key)

export const QUIZ_DASHBOARD_HREF = '/bigPicture?view=dashboard'

export type QuizRoutesVariant = 'library' | 'bigPicture'

export interface QuizRoutes {
  /** A quiz lies below it, under its key. */
  quizRouteBase: string
  /** Where the page of an edition leads when no quiz is under way. */
  editionExitHref: string
  /** Where the page of a system's quiz leads when none is under way. */
  systemExitHref: string
}

const routes: Record<QuizRoutesVariant, QuizRoutes> = {
  library: {
    quizRouteBase: '/library/quizes',
    editionExitHref: '/library/music/?tab=quiz',
    systemExitHref: '/library/quizes',
  },
  bigPicture: {
    quizRouteBase: '/bigPicture/quizes',
    editionExitHref: '/bigPicture/quizes',
    systemExitHref: '/bigPicture/quizes',
  },
}

export const quizRoutesFor = (variant: QuizRoutesVariant = 'library'): QuizRoutes => routes[variant]

export const quizRouteHref = (base: string, key: string): string => `${base.replace(/\/+$/, '')}/${key}`

export function quizExitHref(variant: QuizRoutesVariant, key: string): string {
  const { editionExitHref, systemExitHref } = quizRoutesFor(variant)
  return isQuizEditionRouteKey(key) ? editionExitHref : systemExitHref
}
