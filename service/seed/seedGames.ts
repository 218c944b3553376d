import { systemRows } from '../data/systems'
import { storedGameCreate } from '../endpoints/outsideGames'
import { slugCreate } from '../endpoints/titles'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { curatedCollectionsCreate } from './curatedCollections'
import { type GameRow, gameRowsRead } from './gameRows'

const GENRE_WORDS: Record<string, string> = {
  Platformer: 'a platform game that is all about timing, momentum and one more jump',
  Shooter: 'a shooter with waves of enemies and no time to breathe',
  RPG: 'a role-playing game with a long journey ahead of its heroes',
  Action: 'an action game that rewards quick hands and a cool head',
  Adventure: 'an adventure full of places to find and secrets to keep',
  Puzzle: 'a puzzle game that is learned in a minute and never quite mastered',
  Racing: 'a racing game in which every corner counts',
  Fighting: 'a fighting game for two players who know each other well',
  "Beat 'em up": 'a brawl from left to right, best played side by side',
  Sports: 'a sports game with quick rules and fierce rivalries',
  Strategy: 'a strategy game in which the plan matters more than the reflexes',
  Simulation: 'a simulation that gives you a small world to look after',
  Pinball: 'a pinball table with a few tricks that no real one could do',
  Music: 'a music game that lives by its beat',
  Party: 'a party game for everybody on the sofa',
  'Board Game': 'a board game that sets itself up',
}

/** A number from 0 to 1 that stays the same for one game and one question. */
export function chance(id: string, question: string): number {
  return Number.parseInt(idOf('chance', `${id} ${question}`).slice(0, 8), 16) / 0xffffffff
}

const systemTitles = new Map(systemRows.map((system) => [system.code, system.titleLong ?? system.title]))

function descriptionWrite(row: GameRow): string {
  const by = row.developer ? ` by ${row.developer.replace(' / ', ' and ')}` : ''
  const what = GENRE_WORDS[row.genre ?? ''] ?? 'a game of its own kind'
  const first = `${row.title} is ${what}.`
  const released = row.year ? ` in ${row.year}` : ''
  const publisher = row.publisher && row.publisher !== row.developer ? ` and published by ${row.publisher}` : ''
  const facts = `${first} It was made${by}${publisher} for the ${systemTitles.get(row.systemCode)}${released}.`
  return [facts, ...storyWrite(row)].join('\n\n')
}

const STORIES = [
  [
    'The first hour is kind: it shows every trick once and lets you try it where nothing can go wrong.',
    'There is no lesson to sit through. The first screen asks a question, and your thumbs answer it.',
    'It opens quietly, with a screen that many players remember better than the ending.',
  ],
  [
    'After that the road forks. One way is short and rough, the other long and full of things that glitter.',
    'Halfway through, the rules change once, and everything learned so far has to be used the other way round.',
    'Each new place brings one idea, plays with it until it is empty, and moves on before it grows old.',
  ],
  [
    'Whoever finishes it has seen perhaps two thirds. The rest hides behind walls that look like all the others.',
    'The end comes sooner than expected, and a second, harder round begins without a word.',
    'The music alone is worth the trip: three melodies that stay for the rest of the week.',
  ],
]

/** Some games have a long story, which a page shows only in part. */
function storyWrite(row: GameRow): string[] {
  const id = seededGameId(row)
  const length = Math.floor(chance(id, 'story length') * (STORIES.length + 0.99))
  return STORIES.slice(0, length).map((lines, index) => lines[Math.floor(chance(id, `story ${index}`) * 2.99)]!)
}

/** The id of a seeded game. It must never change: libraries, saves and collections of players refer to it. */
export function seededGameId(row: Pick<GameRow, 'systemCode' | 'title' | 'year'> & Partial<GameRow>): string {
  const [title = row.title, year = row.year ?? ''] = row.flags?.formerly?.split('|') ?? []
  return idOf('game', `${row.systemCode}\n${title}\n${year}`)
}

function gameCreate(row: GameRow): StoredGame {
  const id = seededGameId(row)
  const { flags } = row
  const region = chance(id, 'region')
  const names = (text: string | null) => (text ? text.split(' / ') : [])
  const isHomebrew = flags.releaseType === 'HOMEBREW'
  return storedGameCreate({
    id,
    title: row.title,
    systemCode: row.systemCode,
    year: row.year,
    rating: chance(id, 'rated') < 0.06 ? null : Math.round((9.7 - 4.2 * chance(id, 'rating') ** 1.6) * 10) / 10,
    description: chance(id, 'described') < 0.05 ? null : descriptionWrite(row),
    releaseType: flags.releaseType ?? 'RELEASED',
    inputProfile: flags.inputProfile ?? null,
    idRa: flags.idRa ? Number(flags.idRa) : null,
    idSteam: flags.steam ?? null,
    developers: names(row.developer),
    publishers: names(row.publisher),
    genreSlug: row.genre && slugCreate(row.genre),
    genreName: row.genre,
    isAdult: flags.adult === '1',
    region: flags.region ?? (region < 0.4 ? 'US' : null),
    regionVersions: !flags.region && region > 0.7 ? ['US', 'EU', 'JP'] : null,
    hasCover: chance(id, 'cover') > 0.03,
    code: flags.code ?? flags.db ?? null,
    parentCode: flags.parent ?? null,
    titleParent: flags.titleParent ?? null,
    aliases: flags.alias?.split('|'),
    screenshots: flags.screenshots ? Number(flags.screenshots) : undefined,
    research: !isHomebrew && chance(id, 'research') < 0.02 ? descriptionWrite(row) : null,
  })
}

export function gamesSeed(store: Store) {
  const rows = gameRowsRead()
  const games = new Map(rows.map((row) => [seededGameId(row), gameCreate(row)]))
  const named = new Map(rows.map((row) => [seededGameId(row), row.flags.collections?.split('|') ?? []]))
  const collections = curatedCollectionsCreate([...games.values()], (game, name) => named.get(game.id)!.includes(name))
  // Only this step creates them, so the rest comes from earlier builds and is removed.
  store.removeWhere('curatedCollection', {})
  for (const collection of collections) {
    store.put('curatedCollection', collection)
    if (collection.sourceType === 'STATS') continue
    for (const gameId of collection.gameIds)
      games.get(gameId)!.collections.push({ id: collection.id, type: collection.type, name: collection.name })
  }
  for (const game of games.values()) {
    const known = store.get('game', game.id)
    // Research results that players requested are kept when a newer build replaces the game's record.
    const found = known && {
      research: game.research ?? known.research,
      idIgdb: known.idIgdb,
      idLaunchBox: known.idLaunchBox,
      idSteam: game.idSteam ?? known.idSteam,
      idRa: game.idRa ?? known.idRa,
      developers: game.developers.length ? game.developers : known.developers,
      publishers: game.publishers.length ? game.publishers : known.publishers,
    }
    store.put('game', { ...game, ...found })
  }
}
