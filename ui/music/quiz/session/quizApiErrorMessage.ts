import {
  isAnswerLost,
  isServiceFailure,
  SERVICE_ANSWER_UNEXPECTED,
  type ServiceFailure,
  serviceMessageText,
} from '../../../../common/serviceAnswer'
import { SERVICE_SILENT } from '../../../state/loader/channelErrors'

/** What the player reads about a failed answer, or null when it is none. */
export function quizApiErrorMessage(reply: unknown): string | null {
  if (!isServiceFailure(reply)) return null
  if (isAnswerLost(reply)) return SERVICE_SILENT
  const { statusCode, message }: Partial<ServiceFailure> = reply
  return serviceMessageText(message) || (statusCode ? `Request failed (${statusCode})` : SERVICE_ANSWER_UNEXPECTED)
}
