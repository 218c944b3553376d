import type { RaUserAnswer } from '../../../common/channel/vantor/achievements'
import {
  isAnswerLost,
  isServiceFailure,
  SERVICE_FAILURE_FALLBACK,
  type ServiceAnswer,
} from '../../../common/serviceAnswer'
import { answerWithin } from '../loader/answerWithin'

/**
 * Throws `failureText` when the service refuses. That it does not answer at all is told in words of its own: it often has
 * to ask the RetroAchievements site first, which may be silent while the service itself is well.
 */
export async function raAnswerOrThrow<T>(
  request: Promise<ServiceAnswer<T>>,
  failureText: string,
  limitMs?: number,
): Promise<T> {
  const answer = await answerWithin(request, limitMs)
  if (!isServiceFailure(answer)) return answer
  throw new Error(isAnswerLost(answer) ? SERVICE_FAILURE_FALLBACK.message : failureText)
}

/** As `raAnswerOrThrow`, for requests about the player. Null when he has saved no RetroAchievements user name. */
export async function raUserAnswerOrThrow<T extends object>(
  request: Promise<RaUserAnswer<T>>,
  failureText: string,
): Promise<T | null> {
  const known: unknown = await raAnswerOrThrow(request, failureText)
  if (typeof known !== 'object' || known === null) throw new Error(failureText)
  return 'noCredentials' in known ? null : (known as T)
}
