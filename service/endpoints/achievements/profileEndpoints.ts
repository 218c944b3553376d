import { endpoint } from '../../http/endpoint'
import { notFound } from '../../http/Refusal'
import {
  collectionPage,
  profileAccount,
  profileCollections,
  profileRecord,
  RECENT_SHOWN,
  recentGames,
} from './profiles'

export const profileEndpoints = [
  endpoint('GET /account/users/{userId}/profile', (call) =>
    profileRecord(call, profileAccount(call, call.params.userId)),
  ),

  endpoint('GET /account/users/{userId}/recently-played', (call) => {
    const { limit, offset } = call.query.page(RECENT_SHOWN)
    return recentGames(call, profileAccount(call, call.params.userId), limit, offset)
  }),

  endpoint('GET /account/users/{userId}/favorites', (call) => {
    const { id: accountId } = profileAccount(call, call.params.userId)
    const favorites = call.store.first('collection', { accountId, kind: 'FAVORITES' })
    return favorites ? collectionPage(call, favorites.id) : { collectionGames: [], gameCount: 0 }
  }),

  endpoint('GET /account/users/{userId}/collections', (call) =>
    profileCollections(call, profileAccount(call, call.params.userId).id),
  ),

  endpoint('GET /account/users/{userId}/collections/{collectionId}', (call) => {
    const collection = call.store.get('collection', call.params.collectionId)
    if (collection?.accountId !== call.params.userId) throw notFound('Collection')
    return collectionPage(call, collection.id)
  }),
]
