import type { CollectionGame, CollectionGamesPage, Game, Id, UserCollection } from '../../../common/records'

/** A game in a collection. The game itself is missing where the service no longer has it. */
export interface CollectionEntry {
  id: Id
  gameId: Id
  game?: Game
}

/** A collection as the screens show it, whether the service or the player has made it. */
export interface CollectionView {
  id: Id
  name: string
  slug: string
  type: string
  /** "USER" for the player's own, "STATS" for the popular games of one system. */
  sourceType: string
  description: string | null
  gameCount: number
  collectionGames: CollectionEntry[]
}

export function userCollectionToCollectionView(collection: UserCollection): CollectionView {
  const { id, name, slug, type, gameCount, description, collectionGames } = collection
  if (!Array.isArray(collectionGames)) throw new Error('The collection came without its games.')
  const entries = collectionGames.map(({ id, gameId, game }) => ({ id, gameId, game }))
  return { id, name, slug, type, sourceType: 'USER', gameCount, description, collectionGames: entries }
}

/** One page of a collection's games, as the rows of the TV mode show it. */
export const userCollectionSummaryToCollection = ({
  collectionId,
  kind,
  title,
  numItems,
  items,
}: CollectionGamesPage) => ({
  id: collectionId,
  userId: '',
  kind,
  title,
  thumb: null,
  sortOrder: 0,
  gameCount: numItems,
  name: title,
  slug: kind.toLowerCase(),
  type: kind,
  urlFrontCover: null,
  description: null,
  collectionGames: items as CollectionGame[],
})
