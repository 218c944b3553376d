import { useEffect, useEffectEvent } from 'react'
import type { MusicQuizSummary, QuizAttempt } from '../../../../common/records'
import { apiListOrThrow } from '../../../../common/serviceAnswer'
import { useIsShown } from '../../../kit/useIsShown'
import { answerWithin } from '../../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../../state/loader/keyedLoader'
import { useLoaded } from '../../../state/loader/useLoaded'
import { quizEditionsForget } from '../editions/quizEditionsLoader'
import { type QuizQuestionState, useMusicQuizStore } from './MusicQuizStore'
import { quizCall, quizScreenOpened } from './quizCall'
import { QUIZ_FREE_PLAY_QUESTION_COUNT, QUIZ_TIME_LIMIT_MS } from './quizConstants'
import { quizLog, quizNowMs } from './quizLog'
import { useMusicStop } from './useMusicStop'

interface MusicQuizOptions {
  /** For the pages of a quiz, which have their own sound. */
  stopMusicOnMount?: boolean
}

/** What every quiz screen works with: the quiz that is being played, and what can be done with it. */
export function useMusicQuiz({ stopMusicOnMount = false }: MusicQuizOptions = {}) {
  const state = useMusicQuizStore()
  const { questions, currentQuestionIndex: index, questionCount } = state
  const musicStop = useMusicStop()
  const isShown = useIsShown()
  const onMount = useEffectEvent(() => {
    quizScreenOpened()
    if (stopMusicOnMount) musicStop()
  })
  useEffect(() => onMount(), [])

  return {
    ...state,
    current: questions[index] ?? null,
    isLastQuestion: index >= questions.length - 1,
    runningScore: runningScoreOf(questions),
    streak: streakOf(questions, index),
    heroSubtitleQuiz: `Now playing — question ${index + 1} of ${questionCount}`,
    beginQuizSession: (quizCode?: string) => beginQuizSession(musicStop, isShown, quizCode),
    submitAnswer,
    checkAnswer,
    finishQuiz,
    restartQuizSession: (routeKey: string) => restartQuizSession(musicStop, routeKey),
  }
}

const musicQuizzesLoader = keyedLoaderCreate('[MusicQuiz] The quizzes of systems could not be loaded', async () => {
  const list = apiListOrThrow(await answerWithin(ipc.apiVantor.musicQuizzesGet()), 'The quizzes could not be loaded.')
  return list.map(
    ({ code, title, eligibleTrackCount, urlFrontCover, urlFrontCoverThumb }): MusicQuizSummary => ({
      code,
      title: title || code,
      eligibleTrackCount,
      urlFrontCover,
      urlFrontCoverThumb: urlFrontCoverThumb || urlFrontCover,
    }),
  )
})

/** The quizzes of free play, one for each system with soundtracks. */
export function useMusicQuizzes() {
  const { value, isLoading, error, retry } = useLoaded(musicQuizzesLoader)
  return {
    quizzes: value ?? [],
    quizzesLoading: !value && isLoading,
    /** Only where there is nothing to show. */
    quizzesError: value ? null : (error ?? null),
    quizzesRetry: retry,
  }
}

/** In percent of the questions answered so far. */
export function runningScoreOf(questions: QuizQuestionState[]): number {
  const answered = questions.filter(({ submitted }) => submitted)
  return answered.length > 0
    ? Math.round((100 * answered.filter(({ correct }) => correct).length) / answered.length)
    : 0
}

/** How many questions just before this one were answered right. */
export function streakOf(questions: QuizQuestionState[], index: number): number {
  const before = questions.slice(0, index).reverse()
  const missed = before.findIndex(({ submitted, correct }) => !(submitted && correct))
  return missed < 0 ? before.length : missed
}

async function beginQuizSession(
  musicStop: () => void,
  isShown: () => boolean,
  quizCode?: string,
): Promise<QuizAttempt | undefined> {
  const { selectedQuizCode, quizStart } = useMusicQuizStore.getState()
  const code = quizCode ?? selectedQuizCode
  if (!code) return undefined
  const options = { questionCount: QUIZ_FREE_PLAY_QUESTION_COUNT, timeLimitMs: QUIZ_TIME_LIMIT_MS }
  let started: QuizAttempt | undefined
  await quizCall(
    () => ipc.apiVantor.musicQuizStart(code, options),
    (attempt) => {
      // When the player has left the screen meanwhile, the quiz does not open and his music goes on.
      if (!isShown()) return
      musicStop()
      quizStart(attempt)
      started = attempt
    },
  )
  return started
}

const questionNow = () => {
  const { attemptId, questions, currentQuestionIndex, isBusy } = useMusicQuizStore.getState()
  return { attemptId, isBusy, current: questions[currentQuestionIndex] }
}

/**
 * Sends the guess of the current question, or another one. Nothing is sent while an answer is on its way, nor for a field
 * that is still empty: the second press on "Next Question" reaches it. Giving up passes an empty `guessOverride`.
 */
async function submitAnswer(elapsedMs: number, options: { guessOverride?: string } = {}): Promise<void> {
  const enteredAt = quizNowMs()
  const msAfterEnter = () => Math.round(quizNowMs() - enteredAt)
  quizLog('submitAnswer:entered', { elapsedMs, opts: options })
  const { attemptId, current, isBusy } = questionNow()
  const guess = options.guessOverride ?? current?.guess ?? ''
  const isEmpty = options.guessOverride === undefined && !guess.trim()
  if (!attemptId || !current || current.submitted || isBusy || isEmpty) {
    const state = { hasAttemptId: attemptId !== null, hasQuestion: Boolean(current), submitted: current?.submitted }
    quizLog('submitAnswer:aborted', { ...state, isBusy, isEmpty, msAfterEnter: msAfterEnter() })
    return
  }
  const questionId = current.question.id
  quizLog('submitAnswer:setBusy:true', { questionId, msAfterEnter: msAfterEnter() })
  const isAnswered = await quizCall(
    () => {
      quizLog('submitAnswer:ipcInvoke:start', { questionId, msAfterEnter: msAfterEnter() })
      return ipc.apiVantor.musicQuizAnswer(attemptId, { questionId, guess, elapsedMs })
    },
    (answer) => {
      quizLog('submitAnswer:ipcInvoke:done', { questionId, submitted: answer.submitted, msAfterEnter: msAfterEnter() })
      useMusicQuizStore.getState().answerApply(answer)
    },
  )
  if (!isAnswered)
    quizLog('submitAnswer:error', { message: useMusicQuizStore.getState().error, msAfterEnter: msAfterEnter() })
}

/** Has the guess judged without recording it, and records it when it is right. A failure is not told. */
async function checkAnswer(elapsedMs: number): Promise<void> {
  const { attemptId, current, isBusy } = questionNow()
  if (!attemptId || !current || current.submitted) return
  if (isBusy) return quizLog('checkAnswer:skipped:isBusy', { elapsedMs })
  const { question, guess } = current
  const startedAt = quizNowMs()
  quizLog('checkAnswer:ipcInvoke:start', { guessLen: guess.trim().length, elapsedMs })
  const body = { questionId: question.id, guess, elapsedMs, checkOnly: true }
  const answer = await ipc.apiVantor.musicQuizAnswer(attemptId, body).catch(() => undefined)
  if (!answer || !('correct' in answer)) return
  const { correct, submitted } = answer
  quizLog('checkAnswer:ipcInvoke:done', { ms: Math.round(quizNowMs() - startedAt), correct, submitted })
  const now = questionNow()
  const isSameQuestion = now.attemptId === attemptId && now.current?.question.id === question.id
  if (correct && !submitted && isSameQuestion) await submitAnswer(elapsedMs, { guessOverride: guess })
}

async function finishQuiz(): Promise<void> {
  const { attemptId, resultsSet } = useMusicQuizStore.getState()
  if (!attemptId) return
  await quizCall(
    () => ipc.apiVantor.musicQuizFinish(attemptId),
    (result) => {
      quizEditionsForget()
      resultsSet(result)
    },
  )
}

/** Replaces the attempt by a new one of the same quiz. Returns whether it did. */
async function restartQuizSession(musicStop: () => void, routeKey: string): Promise<boolean> {
  const { attemptId, editionId, quizStart } = useMusicQuizStore.getState()
  if (!attemptId) return false
  return quizCall(
    () => ipc.apiVantor.musicQuizRestart(attemptId),
    (attempt) => {
      musicStop()
      quizEditionsForget()
      quizStart(attempt, { routeKey, editionId: attempt.editionId ?? editionId })
    },
  )
}
