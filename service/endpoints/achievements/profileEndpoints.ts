/*
 * Serves a player's profile and the longer lists behind it, looked up by the user id in the path
 * instead of the calling account. Unknown users and collections end in a not-found refusal before
 * any list is built.
 */
import { endpoint } from '../../http/endpoint'
import { notFound } from '../../http/Refusal'
import { recentGames } from '../recentGames'
import { collectionPage, profileAccount, profileCollections, profileRecord, RECENT_SHOWN } from './profiles'

export const profileEndpoints = [
  endpoint('GET /account/users/{userId}/profile', (call) =>
    profileRecord(call, profileAccount(call, call.params.userId)),
  ),

  endpoint('GET /account/users/{userId}/recently-played', (call) => {
    const { id } = profileAccount(call, call.params.userId)
    return recentGames(call, id, call.query.page(RECENT_SHOWN))
  }),

  endpoint('GET /account/users/{userId}/favorites', (call) => {
    const { id: accountId } = profileAccount(call, call.params.userId)
    // An account without a favorites collection gets an empty page, not a refusal.
    const favorites = call.store.first('collection', { accountId, kind: 'FAVORITES' })
    return favorites ? collectionPage(call, favorites.id) : { collectionGames: [], gameCount: 0 }
  }),

  endpoint('GET /account/users/{userId}/collections', (call) =>
    profileCollections(call, profileAccount(call, call.params.userId).id),
  ),

  endpoint('GET /account/users/{userId}/collections/{collectionId}', (call) => {
    const collection = call.store.get('collection', call.params.collectionId)
    // Covers both a missing collection and one of another account, so the two cannot be told apart
    // from outside.
    if (collection?.accountId !== call.params.userId) throw notFound('Collection')
    return collectionPage(call, collection.id)
  }),
]
