import type { RelatedGamesGenerated } from '../../../common/channel/vantor/library'
import { isAnswerLost, serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import type { JobExecution } from './JobExecution'

const RELATED_GAMES = 48

export const gameRelatedGenerate: JobExecution = async ({ options }, { vantor }) => {
  if (!options.gameId) throw new Error('Related games generation missing gameId')
  const answer = await vantor.userGamesRelatedGenerateEnsure(options.gameId, { numRelatedGames: RELATED_GAMES })
  if (isAnswerLost(answer)) serviceAnswerOrThrow(answer)
  // An error answer has none of these numbers.
  const { cached = 0, errors = 0, skippedNoVector = 0, ...figures } = (answer ?? {}) as Partial<RelatedGamesGenerated>
  if (cached <= 0 || errors > 0 || skippedNoVector > 0)
    throw new Error('Related games generation did not create related games')
  const { embeddingCreated, researchAttempted, researchRecognized } = figures
  return { numRecordsAffected: cached, embeddingCreated, researchAttempted, researchRecognized }
}
