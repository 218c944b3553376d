import { apiListOrThrow } from '../../../common/serviceAnswer'
import { keyedLoaderCreate } from '../loader/keyedLoader'
import { knownSystemCodes } from './popularSystemCollections'

const POPULAR_COLLECTIONS_FETCH_LIMIT = 100

/** The popular games of each system, with the systems of the player and of everybody else. */
export const popularLoader = keyedLoaderCreate('Error fetching popular user game collections', async () => {
  const query = {
    type: 'COLLECTION',
    sourceType: 'STATS',
    limit: POPULAR_COLLECTIONS_FETCH_LIMIT,
    random: false,
  } as const
  const [collections, userSystems, communitySystems] = await Promise.all([
    ipc.apiVantor.collectionsGet(query),
    ipc.apiVantor.userStatsGamesBySystemGet(),
    ipc.apiVantor.statsUsersWithGamesBySystemGet(),
  ])
  const failure = 'The popular games could not be loaded.'
  return {
    collections: apiListOrThrow(collections, failure),
    userCodes: knownSystemCodes(apiListOrThrow(userSystems, failure)),
    communityCodes: knownSystemCodes(apiListOrThrow(communitySystems, failure)),
  }
})
