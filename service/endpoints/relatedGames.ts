import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'

const sharedWords = (a: StoredGame, b: StoredGame) => {
  const words = new Set(a.searchText.split(' ').filter((word) => word.length > 3))
  return b.searchText.split(' ').filter((word) => words.has(word)).length
}

function similarity(a: StoredGame, b: StoredGame): number {
  let points = sharedWords(a, b) * 4
  if (a.genreSlug && a.genreSlug === b.genreSlug) points += 3
  if (a.developers.some((name) => b.developers.includes(name))) points += 2
  if (a.systemCode === b.systemCode) points += 1
  if (a.year && b.year) points += Math.max(0, 1 - Math.abs(a.year - b.year) / 10)
  return points
}

/** The games most like one game, on any system: words of the title, genre, maker and time. */
export function relatedGamesFind(store: Store, game: StoredGame, limit: number): string[] {
  if (!game.genreSlug && !game.developers.length) return []
  return store
    .find('game', { isAdult: false })
    .filter((other) => other.id !== game.id && other.titleCompare !== game.titleCompare)
    .map((other) => ({ id: other.id, points: similarity(game, other) }))
    .sort((a, b) => b.points - a.points || a.id.localeCompare(b.id))
    .slice(0, limit)
    .map(({ id }) => id)
}
