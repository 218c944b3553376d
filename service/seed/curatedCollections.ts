/*
 * Builds the curated collections from the list of games: one for every row of rules, then the
 * popular games of some systems, then the favourites of all systems. Each goes through
 * collectionCreate, which keeps the order of the games it is given, so sorting comes first.
 * Nothing is stored here; the caller gets the finished records.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { collectionRuleMatches } from '../data/collectionRule'
import { collectionRows } from '../data/collections'
import { slugCreate } from '../endpoints/titles'
import { idOf } from '../store/ids'
import type { StoredCuratedCollection, StoredGame } from '../store/recordKinds'

/** The systems whose popular games have a collection of their own. */
const popularSystems: [code: SystemCodeType, label: string][] = [
  ['SNES', 'SNES'],
  ['NES', 'NES'],
  ['GENESIS', 'Genesis'],
  ['PS1', 'PlayStation'],
  ['N64', 'Nintendo 64'],
  ['GB', 'Game Boy'],
  ['GBA', 'Game Boy Advance'],
  ['MAME', 'Arcade'],
  ['PC', 'PC'],
]

/**
 * A game without a rating counts as 0. Equal ratings fall back to the id, so the order does not
 * depend on how the games came in.
 */
const best = (a: StoredGame, b: StoredGame) => (b.rating ?? 0) - (a.rating ?? 0) || a.id.localeCompare(b.id)
/**
 * Without a year a game counts as 9999 and goes to the end.
 */
const oldest = (a: StoredGame, b: StoredGame) => (a.year ?? 9999) - (b.year ?? 9999) || a.id.localeCompare(b.id)

type Details = Pick<StoredCuratedCollection, 'name' | 'type' | 'description'> & Partial<StoredCuratedCollection>

/**
 * The details are spread last, so a slug or sourceType among them replaces the one set here. The
 * id joins type and name, which must be unique as a pair.
 */
const collectionCreate = (games: StoredGame[], details: Details): StoredCuratedCollection => ({
  id: idOf('curatedCollection', `${details.type}:${details.name}`),
  slug: slugCreate(details.name),
  sourceType: 'CURATED',
  hasCover: true,
  gameIds: games.map((game) => game.id),
  ...details,
})

/** Whether a game belongs to a collection although its rule does not find it. */
type IsNamed = (game: StoredGame, collectionName: string) => boolean

/** Series run from the oldest game to the newest, everything else begins with the best. */
function rowsCreate(games: StoredGame[], isNamed: IsNamed): StoredCuratedCollection[] {
  // Rules see one developer, the first of the list, and the genre under the name they expect.
  const facts = games.map((game) => ({
    game,
    row: { ...game, developer: game.developers[0] ?? null, genre: game.genreName },
  }))
  const made = collectionRows.map(({ name, type, description, rule }) => {
    const found = facts
      .filter(({ game, row }) => collectionRuleMatches(rule, row) || isNamed(game, name))
      .map(({ game }) => game)
    // Sorting works in place, here on the new array that filter and map made. A rule that finds
    // nothing still gives a collection, with no games.
    return collectionCreate(found.sort(type === 'FRANCHISE' ? oldest : best), { name, type, description })
  })
  // One of each kind shows what a collection without a picture looks like.
  for (const type of ['FRANCHISE', 'COLLECTION'] as const) {
    const last = made.findLast((collection) => collection.type === type && collection.gameIds.length > 1)
    if (last) last.hasCover = false
  }
  return made
}

export function curatedCollectionsCreate(games: StoredGame[], isNamed: IsNamed): StoredCuratedCollection[] {
  // Done before anything else, so not even a named game gets past it.
  const shown = games.filter((game) => !game.isAdult)
  // This sorts the array it is given, so callers must hand over one of their own. That is why the
  // last call below copies the shown games.
  const popularCreate = (slugEnd: string, name: string, found: StoredGame[]) =>
    collectionCreate(found.sort(best).slice(0, 40), {
      name,
      type: 'COLLECTION',
      description: 'What players keep on their shelves.',
      slug: `top-library-games-${slugEnd}`,
      sourceType: 'STATS',
    })
  const ofSystem = (code: SystemCodeType) => shown.filter((game) => game.systemCode === code)
  return [
    ...rowsCreate(shown, isNamed),
    ...popularSystems.map(([code, label]) =>
      popularCreate(code.toLowerCase(), `Popular ${label} games`, ofSystem(code)),
    ),
    popularCreate('everywhere', 'Player Favorites', [...shown]),
  ]
}
