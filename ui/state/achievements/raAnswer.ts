import type { RaUserAnswer } from '../../../common/channel/vantor/achievements'
import { isServiceFailure, SERVICE_FAILURE_FALLBACK, type ServiceAnswer } from '../../../common/serviceAnswer'

/** Raises `failureText` when the service refuses. That it does not answer at all is told in words of its own. */
export function raAnswerOrThrow<T>(answer: ServiceAnswer<T>, failureText: string): T {
  if (!isServiceFailure(answer)) return answer
  const isSilent = answer?.message === SERVICE_FAILURE_FALLBACK.message
  throw new Error(isSilent ? SERVICE_FAILURE_FALLBACK.message : failureText)
}

/** The same for what is asked in the player's name. Null: no RetroAchievements user name is saved. */
export function raUserAnswerOrThrow<T extends object>(answer: RaUserAnswer<T>, failureText: string): T | null {
  const known = raAnswerOrThrow(answer, failureText) as T | { noCredentials: true }
  return 'noCredentials' in known ? null : known
}
