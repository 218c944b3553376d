import type { Game, QuizResult, Track } from '../../../../common/records'
import type { QuizQuestionState } from './MusicQuizStore'

type QuizResultAnswer = QuizResult['answers'][number]

/** The tune of an answer for the music player, or null when nothing of it is known any more. */
export function quizReplayTrack(
  answer: QuizResultAnswer,
  questions: QuizQuestionState[],
  result: Pick<QuizResult, 'systemCode'>,
): Track | null {
  const question = questions.find(({ question: { id } }) => id === answer.questionId)?.question
  if (!question?.trackFile) return null
  const title = answer.expectedTitle || question.trackTitle || 'Music Quiz Track'
  const picture = answer.screenshotUrl ?? question.screenshotUrl
  const systemCode = answer.systemCode ?? result.systemCode
  // The music player needs no other fields of the game.
  const game = { id: question.gameId, title, systemCode, urlTitle: picture, urlScreenshot: picture } as Game
  return {
    id: question.trackId,
    title: question.trackTitle || title,
    trackNumber: Number(/^q(\d+)/.exec(question.id)?.[1] ?? 1),
    duration: question.trackDuration || 0,
    file: question.trackFile,
    urlThumb: null,
    urlVideoPreview: null,
    album: { id: `music-quiz-album-${question.gameId}`, title, game },
  }
}
