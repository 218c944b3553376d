import { useRef } from 'react'
import type { AccessToken } from '../../../common/channel/auth'
import { isAnswerLost, isServiceFailure, type ServiceAnswer } from '../../../common/serviceAnswer'
import { serviceAnswerWithin } from '../../state/loader/answerWithin'

/** Creates an account, or opens the one that an earlier attempt has made although its answer was lost. */
export function useAccountCreate() {
  const mayExist = useRef(false)
  return async (username: string, email: string, password: string): Promise<ServiceAnswer<AccessToken>> => {
    const answer = await serviceAnswerWithin(ipc.apiAuth.signup(username, email, password))
    if (isAnswerLost(answer)) mayExist.current = true
    else if (isServiceFailure(answer) && mayExist.current) {
      const session = await serviceAnswerWithin(ipc.apiAuth.login(email, password))
      if (!isServiceFailure(session)) return session
    }
    return answer
  }
}
