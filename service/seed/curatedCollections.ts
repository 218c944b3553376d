import type { SystemCodeType } from '../../common/enumerations'
import { searchTextMake, slugMake } from '../endpoints/titles'
import { idOf } from '../store/ids'
import type { StoredCuratedCollection, StoredGame } from '../store/recordKinds'

/** Series of games: a name, and the words that mark their titles when the name itself does not. */
const franchises: (string | [name: string, ...words: string[]])[] = [
  'Super Mario',
  ['The Legend of Zelda', 'zelda'],
  ['Sonic the Hedgehog', 'sonic'],
  ['Mega Man', 'mega man'],
  'Final Fantasy',
  'Castlevania',
  'Metroid',
  'Donkey Kong',
  'Kirby',
  'Pokémon',
  'Street Fighter',
  'Mortal Kombat',
  'Contra',
  'Dragon Quest',
  ['Resident Evil', 'resident evil'],
  'Tomb Raider',
  'Crash Bandicoot',
  'Spyro',
  'Wario',
  'Yoshi',
  'Star Fox',
  'F-Zero',
  'Mario Kart',
  'Tetris',
  'Pac-Man',
  'Bomberman',
  'Ninja Gaiden',
  'Double Dragon',
  'Streets of Rage',
  'Golden Axe',
  'Phantasy Star',
  'Shinobi',
  'Fire Emblem',
  'Advance Wars',
  'Metal Slug',
  'King of Fighters',
  'Tekken',
  'Ridge Racer',
  'Gran Turismo',
  'Tony Hawk',
  'Ecco',
  'Earthworm Jim',
  'Prince of Persia',
  'Lemmings',
  'Doom',
  'Command & Conquer',
  'Monkey Island',
  'R-Type',
  'Gradius',
  'Adventure Island',
  'Alex Kidd',
  'Wonder Boy',
  'Harvest Moon',
  'Panzer Dragoon',
  'Virtua Fighter',
  'Silent Hill',
  'Metal Gear',
  'Star Wars',
  'Batman',
  'Teenage Mutant Ninja Turtles',
  'NBA',
  'Golden Sun',
  'Rayman',
  'Puyo Puyo',
  'Shining',
  'Ys',
]

interface Selection {
  name: string
  description: string
  matches: (game: StoredGame) => boolean
}

const genres: [genre: string, name: string, description: string][] = [
  ['Platformer', 'Run and Jump', 'Platform games'],
  ['Shooter', 'Bullets Everywhere', 'Shooters'],
  ['RPG', 'Long Journeys', 'Role-playing games'],
  ['Action', 'Quick Hands', 'Action games'],
  ['Adventure', 'Off the Beaten Track', 'Adventures'],
  ['Puzzle', 'Head-Scratchers', 'Puzzle games'],
  ['Racing', 'Full Throttle', 'Racing games'],
  ['Fighting', 'Round One', 'Fighting games'],
  ["Beat 'em up", 'Street Brawls', 'Brawlers'],
  ['Sports', 'Game Day', 'Sports games'],
  ['Strategy', 'Think Ahead', 'Strategy games'],
]

const periods: [first: number, last: number, name: string][] = [
  [1980, 1989, 'of the Eighties'],
  [1990, 1994, 'of the Early Nineties'],
  [1995, 1999, 'of the Late Nineties'],
  [2000, 2012, 'of the New Century'],
]

const makers = [
  'Nintendo',
  'Capcom',
  'Konami',
  'Sega',
  'Square',
  'Namco',
  'Rare',
  'Treasure',
  'Taito',
  'SNK',
  'Irem',
  'Hudson Soft',
]

const selections: Selection[] = [
  ...genres.flatMap(([genre, name, description]) =>
    periods.map(([first, last, period]) => ({
      name: `${name} ${period}`,
      description: `${description} from ${first} to ${last}.`,
      matches: (game: StoredGame) =>
        game.genreName === genre && game.year !== null && game.year >= first && game.year <= last,
    })),
  ),
  ...makers.map((maker) => ({
    name: `Made by ${maker}`,
    description: `What ${maker} is remembered for.`,
    matches: (game: StoredGame) => game.developers.some((name) => name.startsWith(maker)),
  })),
  {
    name: 'Homebrew Heroes',
    description: 'New games for old machines, made by people who never stopped loving them.',
    matches: (game) => game.releaseType === 'HOMEBREW',
  },
  {
    name: 'Aim Here',
    description: 'Games for the light gun over the mantelpiece.',
    matches: (game) => !!game.inputProfile,
  },
  {
    name: 'Above Nine',
    description: 'The few that almost everybody agrees on.',
    matches: (game) => (game.rating ?? 0) >= 9.3,
  },
]

const statisticsSystems: [code: SystemCodeType, label: string][] = [
  ['SNES', 'SNES'],
  ['NES', 'NES'],
  ['GENESIS', 'Genesis'],
  ['PS1', 'PlayStation'],
  ['N64', 'Nintendo 64'],
  ['GB', 'Game Boy'],
  ['GBA', 'Game Boy Advance'],
  ['MAME', 'arcade'],
  ['PC', 'PC'],
]

const best = (a: StoredGame, b: StoredGame) => (b.rating ?? 0) - (a.rating ?? 0) || a.id.localeCompare(b.id)
const oldest = (a: StoredGame, b: StoredGame) => (a.year ?? 9999) - (b.year ?? 9999) || a.id.localeCompare(b.id)

/** Collections that make themselves from the catalogue; those that find fewer than two games are left out. */
export function curatedCollectionsMake(games: StoredGame[]): StoredCuratedCollection[] {
  const shown = games.filter((game) => !game.isAdult)
  const make = (
    type: StoredCuratedCollection['type'],
    name: string,
    description: string,
    found: StoredGame[],
    rest: Partial<StoredCuratedCollection> = {},
  ): StoredCuratedCollection => ({
    id: idOf('curatedCollection', `${type}:${name}`),
    name,
    slug: slugMake(name),
    type,
    sourceType: 'CURATED',
    description,
    hasCover: true,
    gameIds: found.map((game) => game.id),
    ...rest,
  })
  const words = (text: string) => ` ${searchTextMake(text)} `
  const series = franchises.map((entry) => {
    const [name, ...marks] = typeof entry === 'string' ? [entry, entry] : entry
    const found = shown.filter((game) => marks.some((mark) => words(game.title).includes(words(mark))))
    return make('FRANCHISE', name, `All games of the series, oldest first.`, found.sort(oldest))
  })
  const themes = selections.map(({ name, description, matches }) =>
    make('COLLECTION', name, description, shown.filter(matches).sort(best).slice(0, 40)),
  )
  const popularMake = (slugEnd: string, label: string, found: StoredGame[]) =>
    make('COLLECTION', `Popular ${label}games`, 'What players keep on their shelves.', found.sort(best).slice(0, 40), {
      slug: `top-library-games-${slugEnd}`,
      sourceType: 'STATS',
    })
  const popular = [
    ...statisticsSystems.map(([code, label]) =>
      popularMake(
        code.toLowerCase(),
        `${label} `,
        shown.filter((game) => game.systemCode === code),
      ),
    ),
    popularMake('everywhere', '', [...shown]),
  ]
  const made = [...series, ...themes].filter((collection) => collection.gameIds.length > 1)
  // One of each kind shows what a collection without a picture looks like.
  for (const type of ['FRANCHISE', 'COLLECTION'] as const) {
    const last = made.findLast((collection) => collection.type === type)
    if (last) last.hasCover = false
  }
  return [...made, ...popular]
}
