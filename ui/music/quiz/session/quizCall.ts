import type { ServiceAnswer } from '../../../../common/serviceAnswer'
import { accountGuard } from '../../../state/account/accountStores'
import { answerWithin } from '../../../state/loader/answerWithin'
import { loadErrorMessage } from '../../../state/loader/channelErrors'
import { useMusicQuizStore } from './MusicQuizStore'
import { quizApiErrorMessage } from './quizApiErrorMessage'

/**
 * Changes the quiz through the service. `apply` gets a good answer, a failure goes into the store's `error`, and neither
 * happens when the player has signed out or opened another quiz meanwhile. Returns whether the answer was applied.
 */
export async function quizCall<Answer>(
  request: () => Promise<ServiceAnswer<Answer>>,
  apply: (answer: Answer) => void,
): Promise<boolean> {
  const { attemptId, busySet, errorSet } = useMusicQuizStore.getState()
  const isCurrentAccount = accountGuard()
  const isCurrent = () => isCurrentAccount() && useMusicQuizStore.getState().attemptId === attemptId
  busySet(true)
  errorSet(null)
  try {
    const answer = await answerWithin(request())
    if (!isCurrent()) return false
    const failureText = quizApiErrorMessage(answer)
    if (failureText === null) apply(answer as Answer)
    else errorSet(failureText)
    return failureText === null
  } catch (error) {
    if (isCurrent()) errorSet(loadErrorMessage(error))
    return false
  } finally {
    if (isCurrentAccount()) busySet(false)
  }
}
