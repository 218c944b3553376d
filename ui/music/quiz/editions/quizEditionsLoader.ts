import { serviceAnswerOrThrow } from '../../../../common/serviceAnswer'
import { answerWithin } from '../../../state/loader/answerWithin'
import { keyedLoaderCreate } from '../../../state/loader/keyedLoader'
import type { QuizEditionKind } from '../session/quizRoutes'
import { quizEditionTexts } from './quizEditions'

const currentGetters = {
  daily: 'musicQuizEditionDailyCurrentGet',
  weekly: 'musicQuizEditionWeeklyCurrentGet',
  personal: 'musicQuizEditionPersonalWeeklyCurrentGet',
} as const

export const quizEditionsLoader = keyedLoaderCreate(
  '[MusicQuiz] An edition could not be loaded',
  async (kind: QuizEditionKind) => {
    const currentGet = ipc.apiVantor[currentGetters[kind]]
    // After an update, a new page can meet a core that has been running since before.
    if (typeof currentGet !== 'function') throw new Error('Music quiz editions require an app restart to load.')
    return serviceAnswerOrThrow(await answerWithin(currentGet()), quizEditionTexts[kind].failedText)
  },
)

/** Empties the loader: the editions in it have the state from before the player's answers. */
export const quizEditionsForget = (): void => quizEditionsLoader.clear()
