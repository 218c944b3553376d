import { create } from 'zustand'
import type { Id, QuizAnswer, QuizAttempt, QuizQuestion, QuizResult } from '../../../../common/records'
import { accountStoreRegister } from '../../../state/account/accountStores'
import { QUIZ_TIME_LIMIT_MS } from './quizConstants'

export interface QuizChoice {
  title: string
}

export interface QuizQuestionState {
  question: QuizQuestion
  guess: string
  submitted: boolean
  /** The game's title, known once the question is answered. */
  expectedTitle: string | null
  correct: boolean | null
  /** How close the guess was. */
  matchPercent: number | null
  score: number
  elapsedMs: number
  /** Null until the service has sent them. */
  mcChoices: QuizChoice[] | null
}

export interface QuizKey {
  /** Names the quiz in the address. */
  routeKey: string
  editionId: Id | null
}

export interface MusicQuizData {
  stage: 'picker' | 'quiz' | 'results'
  /** The key of the quiz in the address: a system code, or the route key of an edition. */
  selectedQuizCode: string | null
  editionId: Id | null
  attemptId: Id | null
  questionCount: number
  timeLimitMs: number
  currentQuestionIndex: number
  questions: QuizQuestionState[]
  finalResult: QuizResult | null
  /** A start, an answer, the end or a restart is on its way. */
  isBusy: boolean
  error: string | null
}

export interface MusicQuizState extends MusicQuizData {
  quizCodeSet(code: string): void
  /** Opens an attempt at its first question without an answer. */
  quizStart(attempt: QuizAttempt, key?: Partial<QuizKey>): void
  currentGuessSet(guess: string): void
  mcChoicesHydrate(questionId: string, choices: QuizChoice[]): void
  answerApply(answer: QuizAnswer): void
  questionNext(): void
  resultsSet(result: QuizResult): void
  /** Opens the results of an attempt that was finished earlier. */
  resultsOpen(result: QuizResult, key: QuizKey): void
  busySet(isBusy: boolean): void
  errorSet(error: string | null): void
  reset(): void
}

const NO_SESSION: MusicQuizData = {
  stage: 'picker',
  selectedQuizCode: null,
  editionId: null,
  attemptId: null,
  questionCount: 0,
  timeLimitMs: QUIZ_TIME_LIMIT_MS,
  currentQuestionIndex: 0,
  questions: [],
  finalResult: null,
  isBusy: false,
  error: null,
}

/** The one quiz that is being played, from the screen that starts it to its results. */
export const useMusicQuizStore = create<MusicQuizState>()((set) => {
  const questionChange = (
    isMeant: (entry: QuizQuestionState, at: number, current: number) => boolean,
    changes: Partial<QuizQuestionState>,
  ) =>
    set(({ questions, currentQuestionIndex }) => ({
      questions: questions.map((entry, at) =>
        isMeant(entry, at, currentQuestionIndex) ? { ...entry, ...changes } : entry,
      ),
    }))

  return {
    ...NO_SESSION,
    quizCodeSet: (selectedQuizCode) => set({ selectedQuizCode }),
    quizStart: (attempt, { routeKey, editionId } = {}) => {
      const answers = new Map((attempt.resumeAnswers ?? []).map((answer) => [answer.questionId, answer]))
      const questions = attempt.questions.map((question) => questionStateCreate(question, answers.get(question.id)))
      const open = questions.findIndex(({ submitted }) => !submitted)
      set({
        stage: 'quiz',
        attemptId: attempt.attemptId,
        selectedQuizCode: routeKey ?? attempt.systemCode,
        editionId: editionId ?? attempt.editionId ?? null,
        questionCount: questions.length || attempt.questionCount,
        timeLimitMs: attempt.timeLimitMs || QUIZ_TIME_LIMIT_MS,
        currentQuestionIndex: open >= 0 ? open : Math.max(0, questions.length - 1),
        questions,
        finalResult: null,
        error: null,
      })
    },
    currentGuessSet: (guess) => questionChange(({ submitted }, at, current) => at === current && !submitted, { guess }),
    mcChoicesHydrate: (questionId, mcChoices) =>
      questionChange(({ question }) => question.id === questionId, { mcChoices }),
    answerApply: ({ questionId, guess, expectedTitle, correct, matchPercent, score, elapsedMs }) =>
      questionChange(({ question }) => question.id === questionId, {
        ...(guess !== undefined && { guess }),
        ...(expectedTitle !== undefined && { expectedTitle }),
        submitted: true,
        correct,
        matchPercent,
        score,
        elapsedMs,
      }),
    questionNext: () =>
      set(({ currentQuestionIndex, questions }) => ({
        currentQuestionIndex: Math.max(0, Math.min(currentQuestionIndex + 1, questions.length - 1)),
      })),
    resultsSet: (result) => set({ stage: 'results', finalResult: resultFill(result) }),
    resultsOpen: (result, { routeKey, editionId }) =>
      set({
        stage: 'results',
        attemptId: result.attemptId,
        selectedQuizCode: routeKey,
        editionId,
        questionCount: result.questionCount,
        currentQuestionIndex: 0,
        questions: [],
        finalResult: resultFill(result),
        error: null,
      }),
    busySet: (isBusy) => set({ isBusy }),
    errorSet: (error) => set({ error }),
    reset: () => set(NO_SESSION),
  }
})
accountStoreRegister(() => useMusicQuizStore.getState().reset())

/** Whether the page of a quiz has something to show. */
export const hasQuizSession = ({ attemptId, selectedQuizCode, stage }: MusicQuizData, key: string): boolean =>
  attemptId !== null && selectedQuizCode === key && stage !== 'picker'

/** The screens of results count on these members. */
const resultFill = (result: QuizResult): QuizResult => ({
  ...result,
  answers: result.answers ?? [],
  unlocksAwarded: result.unlocksAwarded ?? 0,
})

const questionStateCreate = (question: QuizQuestion, answer?: QuizAnswer): QuizQuestionState => ({
  question,
  guess: answer?.guess ?? '',
  submitted: answer?.submitted ?? false,
  expectedTitle: answer?.expectedTitle ?? null,
  correct: answer?.correct ?? null,
  matchPercent: answer?.matchPercent ?? null,
  score: answer?.score ?? 0,
  elapsedMs: answer?.elapsedMs ?? 0,
  mcChoices: null,
})
