import type { Game, Id } from '../../common/records'

type GameNamed = { id: Id; systemCode: string }

/** The collection through which the page's arrows lead. */
export interface GamePageCollection {
  collectionId: Id
  /** Without it, the player's own collection is not found when the page is opened again. */
  collectionScope?: string | null
  collectionAnchorId: Id
}

/** Where a game's page is; null for a record that does not say which game it is. */
export function gamePageUrl(game: GameNamed, collection?: GamePageCollection | null): string
export function gamePageUrl(
  game: Partial<Pick<Game, 'id' | 'systemCode'>>,
  collection?: GamePageCollection | null,
): string | null
export function gamePageUrl({ id, systemCode }: Partial<GameNamed>, collection?: GamePageCollection | null) {
  if (!id || !systemCode) return null
  const query = new URLSearchParams({ id, code: systemCode })
  for (const [name, value] of Object.entries(collection ?? {})) if (value) query.set(name, value)
  return `/library/games/game?${query}`
}
