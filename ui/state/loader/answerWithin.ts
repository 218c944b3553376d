import { SERVICE_FAILURE_FALLBACK, type ServiceFailure } from '../../../common/serviceAnswer'
import { isServiceSilent, SERVICE_SILENT } from './channelErrors'

/** Longer than a service in order needs, and as long as a player waits before a spinner. */
export const ANSWER_LIMIT_MS = 15_000

/** For a picture on its way over a slow line. */
export const PICTURE_LIMIT_MS = 120_000

/** The answer of a request, or a failure when it takes longer than `limitMs`. */
export function answerWithin<Answer>(
  request: Promise<Answer>,
  limitMs = ANSWER_LIMIT_MS,
  lateText = SERVICE_SILENT,
): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(lateText)), limitMs)
    request.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}

/** As `answerWithin`, but that no answer came is returned, like other failures of the service. */
export const serviceAnswerWithin = <Answer>(request: Promise<Answer>): Promise<Answer | ServiceFailure> =>
  answerWithin(request).catch((error) => {
    if (isServiceSilent(error)) return SERVICE_FAILURE_FALLBACK
    throw error
  })
