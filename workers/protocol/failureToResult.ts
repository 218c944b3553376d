import { logger } from './logger'
import type { DoneResult } from './WorkerJobs'

/**
 * Runs a job and returns its failure as `error` in the result. A thrown error would reach the player as "the worker has
 * ended".
 */
export async function failureToResult<Answer extends object>(
  what: string,
  run: () => Promise<Answer>,
  answerWhenFailed: Omit<NoInfer<Answer>, keyof DoneResult>,
): Promise<Answer & DoneResult> {
  try {
    return { success: true, ...(await run()) }
  } catch (error) {
    const { message } = error as Error
    logger.error(`${what} failed: ${message}`)
    return { ...answerWhenFailed, success: false, error: message } as Answer & DoneResult
  }
}
