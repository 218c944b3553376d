import type { ServiceAnswer } from '../../../../common/serviceAnswer'
import { accountGuard } from '../../../state/account/accountStores'
import { answerWithin } from '../../../state/loader/answerWithin'
import { ipcErrorMessage } from '../../../state/loader/channelErrors'
import { useMusicQuizStore } from './MusicQuizStore'
import { quizApiErrorMessage } from './quizApiErrorMessage'

let screenNow = Symbol()

/** Called by each quiz screen that opens: what was refused on the one before is not its matter, nor what still fails. */
export function quizScreenOpened(): void {
  screenNow = Symbol()
  useMusicQuizStore.getState().errorSet(null)
}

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
  const screen = screenNow
  const failureTell = (text: string) => {
    if (isCurrent() && screen === screenNow) errorSet(text)
  }
  busySet(true)
  errorSet(null)
  try {
    const answer = await answerWithin(request())
    if (!isCurrent()) return false
    const failureText = quizApiErrorMessage(answer)
    if (failureText === null) apply(answer as Answer)
    else failureTell(failureText)
    return failureText === null
  } catch (error) {
    failureTell(ipcErrorMessage(error))
    return false
  } finally {
    if (isCurrentAccount()) busySet(false)
  }
}
