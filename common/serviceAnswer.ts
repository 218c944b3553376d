// A call to the online service never throws: what went wrong comes back as a record. This file alone decides
// what such a record looks like, so that no refusal and no lost connection reads as success.
//
// Where a failure has to be thrown, take `apiListOrThrow` for a list, `serviceContentOrThrow` for a page or a stored
// record, and `serviceAnswerOrThrow` where anything but a failure will do. Where it is shown or passed over instead,
// `apiErrorMessageGet` gives its text and `isServiceFailure` just tells.

import { isRecord } from './isRecord'

// Every failure has a status or an error; a message alone is an answer like any other.
export type ServiceFailure =
  | { statusCode: number; message?: string | string[]; error?: unknown }
  | { statusCode?: undefined; message?: string | string[]; error: string | true }

export type ServiceAnswer<T> = T | ServiceFailure

// Returned when the connection was lost or an error came without a body. Only `error` marks it as a failure.
export const SERVICE_FAILURE_FALLBACK = { message: 'An error occurred', error: true } as const satisfies ServiceFailure

/** The service has answered, but neither with what was asked for nor with a reason. */
export const SERVICE_ANSWER_UNEXPECTED = 'The online service has sent an unexpected answer.'

export const SESSION_EXPIRED = { statusCode: 401, message: 'Session expired' } as const satisfies ServiceFailure

/** The service takes only so many calls at a time, and refuses others without looking at them. */
export const SERVICE_BUSY = {
  statusCode: 429,
  message: 'The online service is busy. Try again in a minute.',
} as const satisfies ServiceFailure

// `undefined` (no answer at all) is a failure. `null` is not: the service answers it when a record does not exist.
export function isServiceFailure(answer: unknown): answer is ServiceFailure {
  return answer === undefined || (isRecord(answer) && hasFailureSign(answer))
}

/**
 * Nothing came from the service itself, which may be away or start anew. It may have done all the same what it was asked.
 */
export const isAnswerLost = (answer: unknown): boolean =>
  isServiceFailure(answer) && (!answer || answer.message === SERVICE_FAILURE_FALLBACK.message)

/** The service no longer knows the player's session: he has to sign in again. */
export const isSessionExpired = (answer: unknown): boolean =>
  isServiceFailure(answer) && answer?.statusCode === SESSION_EXPIRED.statusCode

// Returns the answer, or throws an error with the service's own message.
export function serviceAnswerOrThrow<T>(answer: ServiceAnswer<T>, fallback?: string) {
  if (!isServiceFailure(answer)) return answer as T
  const unexplained = answer ? SERVICE_ANSWER_UNEXPECTED : SERVICE_FAILURE_FALLBACK.message
  throw new Error(serviceMessageText(answer?.message, '; ') || fallback || unexplained)
}

// For callers that need a stored record, a list or a page of one. Any other answer throws, also when it is no failure.
export function serviceContentOrThrow<T>(answer: ServiceAnswer<T>, fallback?: string): T {
  const content: unknown = serviceAnswerOrThrow(answer, fallback)
  if (Array.isArray(content)) return content as T
  if (isRecord(content) && (Boolean(content.id) || Array.isArray(content.data))) return content as T
  throw new Error(fallback || SERVICE_ANSWER_UNEXPECTED)
}

// The text of a failed answer, or null when it is none. Stricter than `isServiceFailure`: a record that has a message
// but neither id nor data is a refusal, too.
export function apiErrorMessageGet(answer: unknown, fallback: string): string | null {
  if (!isRecord(answer)) return Array.isArray(answer) ? null : fallback
  const text = serviceMessageText(answer.message, '; ')
  const isRefusal = text !== '' && !('id' in answer) && !('data' in answer)
  return isRefusal || hasFailureSign(answer) ? text || fallback : null
}

// As `serviceAnswerOrThrow`, but failures are told by `apiErrorMessageGet`.
export function apiResultOrThrow<T>(answer: ServiceAnswer<T>, fallback: string): T {
  const message = apiErrorMessageGet(answer, fallback)
  if (message !== null) throw new Error(message)
  return answer as T
}

// Accepts a plain list or a page, whose list is in `data`. Entries that are null are left out: no screen expects one.
export function apiListOrThrow<T>(answer: ServiceAnswer<T[] | { data: T[] }>, fallback: string): T[] {
  const content: unknown = answer
  const list = isRecord(content) ? content.data : content
  if (Array.isArray(list)) return list.filter((entry) => entry !== null)
  throw new Error(apiErrorMessageGet(answer, fallback) ?? fallback)
}

export function throwIfApiError(answer: unknown, fallback = 'Request failed'): void {
  if (isServiceFailure(answer)) throw new Error(serviceMessageText(answer?.message) || fallback)
}

function hasFailureSign(answer: Record<string, unknown>): boolean {
  return (typeof answer.statusCode === 'number' && answer.statusCode >= 400) || answer.error != null
}

/** The reason in a refusal, which is one text or a list of them. Empty where there is none. */
export function serviceMessageText(message: unknown, separator = ', '): string {
  if (typeof message === 'string') return message
  return Array.isArray(message) ? message.filter((text) => typeof text === 'string').join(separator) : ''
}
