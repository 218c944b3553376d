/*
 * Serves two sorts of collections: those an account owns and edits, and curated ones that
 * everybody can browse. Account routes first pass through ownCollection, which checks the owner,
 * since the helpers after it do not. Both sorts end in collectionGameRecords, which turns
 * memberships into games and leaves out those the player may not see. Account memberships are
 * stored as rows, while a curated collection holds a plain list of game ids.
 */
import type { Collection, CollectionGame, UserCollection } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound, Refusal } from '../http/Refusal'
import { idNew } from '../store/ids'
import type { StoredCollection, StoredCuratedCollection } from '../store/recordKinds'
import { gamesByIds } from './games'
import { slugCreate, sortKeyCreate } from './titles'

/**
 * The least that a list entry needs, so that stored rows and entries made up for curated
 * collections both fit.
 */
type Membership = { id: string; collectionId: string; gameId: string }

/** Collections are named by id, and the two that everybody has by their kind as well. */
function ownCollection({ store, account }: ServiceCall, id: string): StoredCollection {
  const collection =
    id === 'FAVORITES' || id === 'DISCOVERY'
      ? store.first('collection', { accountId: account.id, kind: id })
      : store.get('collection', id)
  // A missing collection and one of another account give the same answer, so nobody learns which
  // ids exist.
  if (collection?.accountId !== account.id) throw notFound('Collection')
  return collection
}

/** The games of a list that the player may see, with their place in the whole list. */
export function collectionGameRecords(call: ServiceCall, members: Membership[], isBrief = false): CollectionGame[] {
  // All games are fetched in one call and looked up by id below.
  const games = gamesByIds(
    call,
    members.map((member) => member.gameId),
    isBrief,
  )
  // Only an explicit false hides adult games; an account without the setting sees them.
  const adult =
    call.account.nsfwEnabled === false
      ? new Set(call.store.find('game', { isAdult: true }).map((game) => game.id))
      : new Set()
  return members.flatMap(({ id, collectionId, gameId }, index) => {
    const game = games.get(gameId)
    // Hidden games and ids without a game drop out but keep their place: of three members with the
    // second one hidden, the others get the orders 1 and 3.
    if (!game || adult.has(gameId)) return []
    return { id, collectionId, gameId, game, order: index + 1, sortOrder: index + 1 }
  })
}

export function collectionRecord(call: ServiceCall, collection: StoredCollection, isBrief = false): UserCollection {
  const { id, kind, title, description } = collection
  const members = call.store.find('collectionGame', { collectionId: id })
  const collectionGames = collectionGameRecords(call, members, isBrief)
  // Counts what the player can see, so the number may be lower than that of the stored rows.
  const count = { numItems: collectionGames.length, gameCount: collectionGames.length }
  // Gives 1 for favorites, 2 for discovery and 3 for custom collections.
  const sortOrder = ['FAVORITES', 'DISCOVERY', 'CUSTOM'].indexOf(kind) + 1
  return {
    id,
    kind,
    title,
    name: title,
    slug: slugCreate(title),
    type: kind,
    description,
    sortOrder,
    ...count,
    collectionGames,
  }
}

/**
 * Counts the stored rows, hidden games included, which spares loading the games after each change.
 */
const numItems = ({ store }: ServiceCall, collectionId: string) => ({
  numItems: store.count('collectionGame', { collectionId }),
})

function gameAdd(call: ServiceCall, collection: StoredCollection, gameId: string) {
  const { store, account } = call
  if (!store.get('game', gameId)) throw notFound('Game')
  // Adding a game that is already there changes nothing, so the request can be repeated without
  // creating a second row.
  if (!store.first('collectionGame', { collectionId: collection.id, gameId }))
    store.insert('collectionGame', { id: idNew(), accountId: account.id, collectionId: collection.id, gameId })
}

const favorites = (call: ServiceCall) => ownCollection(call, 'FAVORITES')

const curatedRecord = (call: ServiceCall, collection: StoredCuratedCollection): Collection => {
  // gameIds and hasCover stay out of the answer; callers get a count and an address instead. The
  // count covers all ids of the list, even those of games hidden from the player.
  const { gameIds, hasCover, ...record } = collection
  const cover = hasCover ? call.addresses.media(`/media/collection/${record.id}.svg`) : null
  return { ...record, urlFrontCover: cover, gameCount: gameIds.length }
}

export const collectionEndpoints = [
  endpoint('GET /account/collections', (call) => {
    const kinds = ['FAVORITES', 'DISCOVERY', 'CUSTOM']
    const data = call.store
      .find('collection', { accountId: call.account.id })
      .sort((a, b) => kinds.indexOf(a.kind) - kinds.indexOf(b.kind))
      // Callers show the names and which games belong to them.
      .map((collection) => collectionRecord(call, collection, true))
    return { data, total: data.length }
  }),

  endpoint('POST /account/collections', (call) => {
    const title = call.body.textRequired('title')
    const base = { id: idNew(), accountId: call.account.id, description: null }
    return collectionRecord(call, call.store.insert('collection', { ...base, kind: 'CUSTOM', title }))
  }),

  endpoint('GET /account/collections/{collectionId}', (call) =>
    collectionRecord(call, ownCollection(call, call.params.collectionId)),
  ),

  endpoint('PUT /account/collections/{collectionId}', (call) => {
    const collection = ownCollection(call, call.params.collectionId)
    // The favorites can be renamed too, and are still found afterwards because ownCollection looks
    // for their kind and not their title.
    return collectionRecord(
      call,
      call.store.change('collection', collection, { title: call.body.textRequired('title') }),
    )
  }),

  endpoint('DELETE /account/collections/{collectionId}', (call) => {
    const collection = ownCollection(call, call.params.collectionId)
    // The other kinds are looked up by kind for the account, and the favorite routes would answer
    // 404 without them.
    if (collection.kind !== 'CUSTOM') throw new Refusal(400, 'This collection cannot be deleted')
    // The memberships go first, so that none is left pointing to a collection that is gone.
    call.store.removeWhere('collectionGame', { collectionId: collection.id })
    call.store.remove('collection', collection.id)
    return { id: collection.id }
  }),

  endpoint('GET /account/collections/{collectionId}/games', (call) => {
    const { id, kind, title } = ownCollection(call, call.params.collectionId)
    const systemCode = call.query.text('systemCode')
    // The systemCode filter runs after the games are resolved, because a membership does not know
    // its system. With 10 visible games, 4 of them on the wanted system, total is 4 and numItems
    // 10.
    const all = collectionGameRecords(call, call.store.find('collectionGame', { collectionId: id }))
    const matching = systemCode ? all.filter(({ game }) => game.systemCode === systemCode) : all
    const { limit, offset } = call.query.page()
    const items = matching.slice(offset, offset + limit)
    return { collectionId: id, kind, title, items, total: matching.length, numItems: all.length }
  }),

  endpoint('GET /account/collections/{collectionId}/systems', (call) => {
    const { id } = ownCollection(call, call.params.collectionId)
    const counts = new Map<string, number>()
    for (const { game } of collectionGameRecords(call, call.store.find('collectionGame', { collectionId: id }), true))
      counts.set(game.systemCode, (counts.get(game.systemCode) ?? 0) + 1)
    const systems = [...counts].map(([systemCode, gameCount]) => ({ systemCode, gameCount }))
    // The system with the most games comes first; equal counts are ordered by code, which keeps
    // the answer the same from call to call.
    return { systems: systems.sort((a, b) => b.gameCount - a.gameCount || a.systemCode.localeCompare(b.systemCode)) }
  }),

  endpoint('PUT /account/collections/{collectionId}/games/{gameId}', (call) => {
    const collection = ownCollection(call, call.params.collectionId)
    gameAdd(call, collection, call.params.gameId)
    return numItems(call, collection.id)
  }),

  endpoint('DELETE /account/collections/{collectionId}/games/{gameId}', (call) => {
    const { id } = ownCollection(call, call.params.collectionId)
    call.store.removeWhere('collectionGame', { collectionId: id, gameId: call.params.gameId })
    return numItems(call, id)
  }),

  endpoint('GET /account/games/{gameId}/favorite', (call) => {
    // The game itself is not looked up, so an unknown id is simply no favorite.
    const where = { collectionId: favorites(call).id, gameId: call.params.gameId }
    return { isFavorite: call.store.count('collectionGame', where) > 0 }
  }),

  endpoint('PUT /account/games/{gameId}/favorite', (call) => {
    // Goes through gameAdd, so an unknown game is refused and a second request adds nothing.
    gameAdd(call, favorites(call), call.params.gameId)
    return { isFavorite: true }
  }),

  endpoint('DELETE /account/games/{gameId}/favorite', (call) => {
    const where = { collectionId: favorites(call).id, gameId: call.params.gameId }
    call.store.removeWhere('collectionGame', where)
    return { isFavorite: false }
  }),

  endpoint('GET /account/discover/collections', (call) => {
    const { store, query } = call
    const name = query.text('name')?.toLowerCase()
    const letter = query.text('startingLetter')?.toLowerCase()
    const sourceType = query.text('sourceType')
    const found = store
      .find('curatedCollection', { type: query.text('type'), sourceType })
      // Collections that belong to the statistics are not listed; callers ask for them by name.
      .filter((collection) => (sourceType || collection.sourceType !== 'STATS') && collection.gameIds.length > 1)
      .filter((collection) => !name || collection.name.toLowerCase().includes(name))
      .filter((collection) => {
        // A name whose sort key is empty counts under "#", together with those that begin with a
        // digit or sign: a key starting with "1" is found under "#".
        const first = sortKeyCreate(collection.name)[0] ?? '#'
        return !letter || (letter === '#' ? !/[a-z]/.test(first) : first === letter)
      })
      .sort((a, b) => sortKeyCreate(a.name).localeCompare(sortKeyCreate(b.name)) || a.id.localeCompare(b.id))
    const { limit, offset } = query.page(48)
    // A random pick ignores the offset. Each collection draws its number once before sorting,
    // since a comparison that drew anew each time would contradict itself and skew the order.
    const picked = query.flag('random')
      ? found
          .map((collection) => ({ collection, place: Math.random() }))
          .sort((a, b) => a.place - b.place)
          .slice(0, limit)
          .map(({ collection }) => collection)
      : found.slice(offset, offset + limit)
    return picked.map((collection) => curatedRecord(call, collection))
  }),

  endpoint('GET /account/discover/collections/{collectionId}', (call) => {
    const id = call.params.collectionId
    // The id is tried first, and the slug only when no collection has that id.
    const collection = call.store.get('curatedCollection', id) ?? call.store.first('curatedCollection', { slug: id })
    if (!collection) throw notFound('Collection')
    // Curated collections have no membership rows, so entries of the same shape are built from the
    // game ids.
    const members = collection.gameIds.map((gameId) => ({ id: `${id}.${gameId}`, collectionId: collection.id, gameId }))
    return { ...curatedRecord(call, collection), collectionGames: collectionGameRecords(call, members) }
  }),
]
