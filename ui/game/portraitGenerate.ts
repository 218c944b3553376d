import type { AiJob, Id, UserGame } from '../../common/records'
import { apiErrorMessageGet, apiResultOrThrow } from '../../common/serviceAnswer'
import type { AiPortraitRequest } from './portraitModes'

const POLL_MS = 2000
const LIMIT_MS = 20 * 60_000

const FAILED = 'Portrait AI request failed'
const UNFINISHED =
  'Portrait AI is still processing or timed out while waiting. Check back shortly or open the game again.'

export interface PortraitResult {
  url: string
  /** As the service has it now, if it could be read. */
  userGame: UserGame | null
}

export const isUserGameRecord = (answer: unknown): answer is UserGame =>
  typeof answer === 'object' && answer !== null && 'id' in answer && 'gameId' in answer

/**
 * Has the service draw a portrait of the game, which it keeps as the player's cover. Long work is a job there, waited for
 * up to 20 minutes. Throws an error that the player can read.
 */
export async function portraitGenerate(gameId: Id, request: AiPortraitRequest): Promise<PortraitResult> {
  const answer = apiResultOrThrow(await ipc.apiVantor.userGamePortraitAiGenerate(gameId, { ...request }), FAILED)
  if ('jobId' in answer && answer.status === 'pending') {
    const url = await jobResultWait(answer.jobId)
    return { url, userGame: await userGameRead(gameId) }
  }
  if (!('urlFrontCoverPortrait' in answer) || !answer.urlFrontCoverPortrait) throw new Error(FAILED)
  return { url: answer.urlFrontCoverPortrait, userGame: isUserGameRecord(answer) ? answer : null }
}

async function jobResultWait(jobId: Id): Promise<string> {
  const endsAt = Date.now() + LIMIT_MS
  for (;;) {
    const job = await ipc.apiVantor.userAiGenerationJobGet(jobId)
    const { status, resultUrl, errorMessage } = job as Partial<AiJob>
    if (status === 'FAILED') throw new Error(errorMessage || FAILED)
    if (status === 'COMPLETED' && resultUrl) return resultUrl
    const isRunning = status === 'PENDING' || status === 'PROCESSING'
    if (!isRunning || Date.now() >= endsAt) throw new Error(UNFINISHED)
    await new Promise((resolve) => setTimeout(resolve, POLL_MS))
  }
}

/** The portrait is there all the same when the record cannot be read. */
async function userGameRead(gameId: Id): Promise<UserGame | null> {
  try {
    const answer = await ipc.apiVantor.userGameGet(gameId)
    if (isUserGameRecord(answer)) return answer
    console.error('[AiPortrait] The game could not be read:', apiErrorMessageGet(answer, FAILED))
  } catch (error) {
    console.error('[AiPortrait] The game could not be read:', error)
  }
  return null
}
