import { useState } from 'react'
import { QUIZ_PANEL_REST_MS } from './quizConstants'
import { quizNowMs } from './quizLog'

/** For a panel that takes another one's place: whether a press may still have been meant for that one. */
export function usePanelIsNew(): () => boolean {
  const [shownAt] = useState(quizNowMs)
  return () => quizNowMs() - shownAt < QUIZ_PANEL_REST_MS
}
