import { useEffect, useState } from 'react'
import type { Id } from '../../../../common/records'
import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { answerWithin } from '../../../state/loader/answerWithin'
import { QUIZ_AUTOCOMPLETE_DEBOUNCE_MS, QUIZ_AUTOCOMPLETE_MIN_CHARS } from './quizConstants'

export interface QuizSuggestion {
  id: Id
  title: string
  meta?: unknown
}

interface SuggestionsWanted {
  guess: string
  /** False empties the list, and no answer is taken any more. */
  isWanted: boolean
  editionId: Id | null
  /** Only counts without an edition. */
  quizCode: string | null
  limit: number
}

/** Titles of games for what the player types, asked for once he pauses. */
export function useQuizSuggestions({ guess, isWanted, editionId, quizCode, limit }: SuggestionsWanted) {
  const [suggestions, setSuggestions] = useState<QuizSuggestion[]>([])
  const text = guess.trim()
  const isAsked = isWanted && text.length >= QUIZ_AUTOCOMPLETE_MIN_CHARS && Boolean(editionId || quizCode)
  useEffect(() => {
    if (!isAsked) return setSuggestions([])
    let isLatest = true
    const timer = setTimeout(async () => {
      const found = await suggestionsGet({ q: text, limit }, editionId, quizCode).catch(() => [])
      if (isLatest) setSuggestions(found)
    }, QUIZ_AUTOCOMPLETE_DEBOUNCE_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [isAsked, text, editionId, quizCode, limit])
  return suggestions
}

/** Without suggestions the player can still type, so a failure is passed over. */
async function suggestionsGet(query: { q: string; limit: number }, editionId: Id | null, quizCode: string | null) {
  const { apiVantor } = ipc
  const request = editionId
    ? apiVantor.musicQuizEditionAutocomplete(editionId, query)
    : apiVantor.musicQuizAutocomplete(quizCode!, query)
  return serviceAnswerOrThrow(await answerWithin(request)).suggestions ?? []
}
