import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { QuizQuestionState } from './MusicQuizStore'
import { quizNowMs } from './quizLog'

const TICK_MS = 120

interface QuestionClock {
  /** Of a question that is answered, the time that it took. */
  elapsedMs: number
  /** In whole milliseconds, for an answer. */
  elapsedNow(): number
  /** Ends the question as the time limit does. Only the first call counts. */
  timeOut(): void
}

/** The time of one question, from when its screen opens. The component gets the question's id as its key. */
export function useQuestionClock(
  { submitted, elapsedMs: recordedMs }: QuizQuestionState,
  timeLimitMs: number,
  onTimeOut: () => void,
): QuestionClock {
  const [shownAt] = useState(quizNowMs)
  const [elapsedMs, setElapsedMs] = useState(0)
  const isOver = useRef(false)
  const elapsedNow = () => Math.min(timeLimitMs, Math.round(quizNowMs() - shownAt))
  const timeOut = () => {
    if (isOver.current || submitted) return
    isOver.current = true
    onTimeOut()
  }
  const tick = useEffectEvent(() => {
    const elapsed = elapsedNow()
    setElapsedMs(elapsed)
    if (elapsed >= timeLimitMs) timeOut()
  })
  useEffect(() => {
    if (submitted) return
    const timer = setInterval(() => tick(), TICK_MS)
    return () => clearInterval(timer)
  }, [submitted])
  return { elapsedMs: submitted ? recordedMs : elapsedMs, elapsedNow, timeOut }
}
