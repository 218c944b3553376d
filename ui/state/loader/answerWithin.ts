import { SERVICE_SILENT } from './channelErrors'

/** The answer, or a failure when it takes longer than that. */
export function answerWithin<Answer>(request: Promise<Answer>, limitMs: number): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error(SERVICE_SILENT)), limitMs)
    request.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
