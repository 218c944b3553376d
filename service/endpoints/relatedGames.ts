import { randomCreate } from '../pictures/random'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'

interface ComparedGame {
  game: StoredGame
  /** Of the title, without the short ones. */
  words: Set<string>
}

/** The games of each running service. Reading them all took most of the time of a comparison. */
const compared = new WeakMap<Store, { revision: number; games: ComparedGame[] }>()

const comparedCreate = (game: StoredGame): ComparedGame => ({
  game,
  words: new Set(game.searchText.split(' ').filter((word) => word.length > 3)),
})

function comparedGet(store: Store): ComparedGame[] {
  const revision = store.revision('game')
  const known = compared.get(store)
  if (known?.revision === revision) return known.games
  const games = store.find('game', { isAdult: false }).map(comparedCreate)
  compared.set(store, { revision, games })
  return games
}

function similarity({ game: a, words }: ComparedGame, { game: b, words: otherWords }: ComparedGame): number {
  let points = 0
  for (const word of words) if (otherWords.has(word)) points += 4
  if (a.genreSlug && a.genreSlug === b.genreSlug) points += 3
  if (a.developers.some((name) => b.developers.includes(name))) points += 2
  if (a.systemCode === b.systemCode) points += 1
  if (a.year && b.year) points += Math.max(0, 1 - Math.abs(a.year - b.year) / 10)
  return points
}

/** The games most like one game, on any system: words of the title, genre, maker and time. */
export function relatedGamesFind(store: Store, game: StoredGame, limit: number): string[] {
  if (!game.genreSlug && !game.developers.length) return []
  const self = comparedCreate(game)
  return comparedGet(store)
    .filter(({ game: other }) => other.id !== game.id && other.titleCompare !== game.titleCompare)
    .map((other) => ({ id: other.game.id, points: similarity(self, other) }))
    .sort((a, b) => b.points - a.points || a.id.localeCompare(b.id))
    .slice(0, limit)
    .map(({ id }) => id)
}

/** The share of games whose related games are known at once. For the others, the player has to start a search. */
const KNOWN_SHARE = 0.85

/** The related games that are known without a search. */
export function relatedGamesGet(store: Store, game: StoredGame, limit: number): string[] {
  const known = store.get('relatedGames', game.id)
  if (known) return known.gameIds.slice(0, limit)
  return randomCreate(`${game.id} related`).next() < KNOWN_SHARE ? relatedGamesFind(store, game, limit) : []
}
