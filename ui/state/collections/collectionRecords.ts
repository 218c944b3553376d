// What can be read from the player's collections, and how a game gets into their records and out of them.
import { countText } from '../../../common/countText'
import { PlaylistKind } from '../../../common/enumerations'
import type { Game, Id, UserCollection } from '../../../common/records'

export const collectionLabel = ({ title, name }: Pick<UserCollection, 'title' | 'name'>): string => title || name

export const collectionItemCount = ({
  numItems,
  gameCount,
  collectionGames,
}: Partial<Pick<UserCollection, 'numItems' | 'gameCount' | 'collectionGames'>>): number =>
  numItems ?? gameCount ?? collectionGames?.length ?? 0

/** For the question whether to delete the collection. */
export function collectionGamesStay(collection: UserCollection): string {
  const count = collectionItemCount(collection)
  if (count === 0) return 'It holds no games.'
  return count === 1 ? 'Its game stays in your library.' : `Its ${countText(count, 'game')} stay in your library.`
}

export const customCollections = (collections: UserCollection[]): UserCollection[] =>
  collections.filter(({ kind }) => kind === PlaylistKind.CUSTOM)

export const favoritesCollection = (collections: UserCollection[]): UserCollection | undefined =>
  collections.find(({ kind }) => kind === PlaylistKind.FAVORITES)

export const collectionHasGame = (
  { collectionGames }: Partial<Pick<UserCollection, 'collectionGames'>>,
  gameId: Id,
): boolean => collectionGames?.some((entry) => entry.gameId === gameId) ?? false

/** In how many collections of his own the player keeps the game. */
export const countCollectionsWithGame = (collections: UserCollection[], gameId: Id): number =>
  collections.filter(({ kind, ...collection }) => kind === PlaylistKind.CUSTOM && collectionHasGame(collection, gameId))
    .length

export const mergeCollectionRecord = (collections: UserCollection[], updated: UserCollection): UserCollection[] =>
  collections.map((collection) => (collection.id === updated.id ? { ...collection, ...updated } : collection))

/** The collection with the game added or taken out, before the service has confirmed it. */
export function applyCollectionMembership(
  collection: UserCollection,
  gameId: Id,
  add: boolean,
  game?: Game,
): UserCollection {
  if (collectionHasGame(collection, gameId) === add) return collection
  const others = (collection.collectionGames ?? []).filter((entry) => entry.gameId !== gameId)
  const entry = { id: `pending-${gameId}`, collectionId: collection.id, gameId, order: 0, sortOrder: 0 }
  return {
    ...collectionCountSet(collection, Math.max(0, collectionItemCount(collection) + (add ? 1 : -1))),
    // Readers skip entries without a game, which the caller need not have at hand.
    collectionGames: add ? [...others, { ...entry, game: game as Game }] : others,
  }
}

export const collectionCountSet = (collection: UserCollection, count: number): UserCollection => ({
  ...collection,
  gameCount: count,
  numItems: count,
})
