import {
  isServiceFailure,
  SERVICE_FAILURE_FALLBACK,
  type ServiceFailure,
  serviceMessageText,
} from '../../../../common/serviceAnswer'
import { SERVICE_SILENT } from '../../../state/loader/channelErrors'

/** What the player reads about a failed answer, or null when it is none. */
export function quizApiErrorMessage(reply: unknown): string | null {
  if (!isServiceFailure(reply)) return null
  const { statusCode, message } = (reply ?? {}) as Partial<ServiceFailure>
  const text = serviceMessageText(message)
  if (text && text !== SERVICE_FAILURE_FALLBACK.message) return text
  return statusCode ? `Request failed (${statusCode})` : SERVICE_SILENT
}
