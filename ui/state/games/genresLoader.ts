import type { SystemCodeType } from '../../../common/enumerations'
import { serviceAnswerOrThrow } from '../../../common/serviceAnswer'
import { keyedLoaderCreate } from '../loader/keyedLoader'

/** The genres of the player's games of a system. */
export const genresLoader = keyedLoaderCreate(
  '[Genres] The genres could not be loaded',
  async (systemCode: SystemCodeType) => {
    const answer = serviceAnswerOrThrow(await ipc.apiVantor.userStatsGenresBySystemGet({ systemCode }))
    return answer?.[systemCode] ?? []
  },
)
