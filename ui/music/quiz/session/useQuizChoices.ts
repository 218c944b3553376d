import { useEffect, useState } from 'react'
import type { Id } from '../../../../common/records'
import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { answerWithin } from '../../../state/loader/answerWithin'
import { type QuizQuestionState, useMusicQuizStore } from './MusicQuizStore'

const RETRY_MS = 2000
/** With fewer there is nothing to choose from. */
const CHOICES_MIN = 2

/** Loads the choices of a question into the store, once they are unlocked. A failed request is repeated. */
export function useQuizChoices(
  attemptId: Id | null,
  { question, submitted, mcChoices }: QuizQuestionState,
  isUnlocked: boolean,
) {
  const [isLoading, setIsLoading] = useState(false)
  const [error, setError] = useState<string | null>(null)
  const questionId = question.id
  const isWanted = isUnlocked && !submitted && mcChoices === null
  useEffect(() => {
    if (!isWanted || !attemptId) return
    let isOpen = true
    let timer: ReturnType<typeof setTimeout> | undefined
    const load = async () => {
      setIsLoading(true)
      try {
        const answer = serviceAnswerOrThrow(await answerWithin(ipc.apiVantor.musicQuizMcChoices(attemptId, questionId)))
        if (!isOpen) return
        const isUsable = Array.isArray(answer.choices) && answer.choices.length >= CHOICES_MIN
        setError(isUsable ? null : 'Not enough quiz titles for choices.')
        if (isUsable && answer.questionId === questionId)
          useMusicQuizStore.getState().mcChoicesHydrate(questionId, answer.choices)
      } catch (failure) {
        if (!isOpen) return
        console.error('[MusicQuiz] The choices could not be loaded:', failure)
        setError('Could not load multiple-choice.')
        timer = setTimeout(load, RETRY_MS)
      }
      setIsLoading(false)
    }
    void load()
    return () => {
      isOpen = false
      clearTimeout(timer)
      setIsLoading(false)
      setError(null)
    }
  }, [isWanted, attemptId, questionId])
  return { isLoading, error }
}
