/*
 * Describes the data of a music quiz, from the systems to choose from to the final result. A
 * QuizAttempt brings its questions along with the answers in resumeAnswers, and a QuizResult lists
 * answers of the same shape with pictures added. The attemptId ties together an attempt, its
 * result and the attempt inside a QuizEdition.
 */
import type { SystemCodeType } from '../enumerations'
import type { Id, Url } from './basics'

export interface MusicQuizSummary {
  code: SystemCodeType
  title: string
  eligibleTrackCount?: number | null
  urlFrontCover: Url | null
  urlFrontCoverThumb: Url | null
}

export interface QuizAttempt {
  attemptId: Id
  systemCode: SystemCodeType
  // Null in free play.
  editionId: Id | null
  questionCount: number
  timeLimitMs: number
  questions: QuizQuestion[]
  /**
   * Required, so without answers this is an empty list and not null.
   */
  resumeAnswers: QuizAnswer[]
}

export interface QuizQuestion {
  id: string
  trackFile: Url
  trackTitle: string
  trackId: Id
  trackDuration: number
  gameId: Id
  screenshotUrl: Url | null
  previewVideoUrl: Url | null
}

export interface QuizAnswer {
  questionId: string
  guess: string
  submitted: boolean
  expectedTitle: string
  correct: boolean
  matchPercent?: number | null
  // 1, 0.5 or 0.
  score: number
  elapsedMs: number
}

export interface QuizResult {
  attemptId: Id
  systemCode: SystemCodeType
  questionCount: number
  correctCount: number
  // Out of 100.
  totalScore: number
  totalElapsedMs: number
  unlocksAwarded: number
  /**
   * An entry is a full QuizAnswer. screenshotUrl must be present but can be null, while systemCode
   * and trackFile can also be left out.
   */
  answers: (QuizAnswer & { screenshotUrl: Url | null; systemCode?: SystemCodeType | null; trackFile?: Url | null })[]
}

// The quiz of a day or a week.
export interface QuizEdition {
  editionId: Id
  periodKey: string
  questionCount: number
  attempt: {
    attemptId: Id
    status: 'IN_PROGRESS' | 'COMPLETED'
    score?: number | null
    answersCorrect?: number | null
    answersTotal?: number | null
  } | null
  // Only the personal edition has conditions.
  eligible?: boolean | null
  reason?: 'insufficient_level' | 'insufficient_library' | null
  minUserLevel?: number | null
  minLibraryGames?: number | null
  libraryGameCount?: number | null
}
