// Made-up moments of the game, for the preview of its tracker.
import { clampRound } from '../kit/flagBits'
import { phantasyStar1Difficulty } from './phantasyStar1Difficulty'
import {
  type CharacterKey,
  CURSED,
  PHANTASY_STAR1_CHARACTERS,
  type PhantasyStar1Member,
  type PhantasyStar1State,
  POISONED,
} from './phantasyStar1State'
import { LAYOUT_LENGTH, SIDE } from './phantasyStar1Tiles'

/** "_" wall, "o" floor, "." walked floor, "p" a pit in it, "i" object; stairs, doors and exits are walked, too. */
const TILES: Readonly<Record<string, number>> = { _: 1, o: 0, '.': 0, p: 0, U: 2, D: 3, d: 4, k: 5, m: 6, i: 8, e: 12 }
/**
 * Matched letter by letter: walls and unwalked floor stay out of the visited tiles, while
 * everything else, a pit, an object or a door included, counts as visited.
 */
const NOT_WALKED = '_o'

/** A dungeon's floor is a square. `rows` begins at its row `firstRow`, and what is left out is wall. */
const PHANTASY_STAR1_PREVIEW_MAPS = {
  wh: {
    firstRow: 4,
    rows: `
___e
___.____i
___....._o
___.___.oo
___.___d
___.___._U
_U......_.
___.____p.
___......
______.
____D..`,
  },
  nc: {
    firstRow: 2,
    rows: `
_____U
_____.____i
___o......o
_____.___.oo
_____.__k.
__...._..p.
__.__.____.
__d__.____.
__o__....D.`,
  },
  bm: {
    firstRow: 3,
    rows: `
____i_____e
____.__....
__D...p.__.
____.__.__m
____.__.__.
__d......_.
____.___.....
____o_______U`,
  },
  mt: {
    firstRow: 3,
    rows: `
_____o.....U
______.___.
______e___d
__________o`,
  },
}

/**
 * One member's values, told apart only by position. memberOf takes the first eight; nextXp, at
 * index 8, goes to nextXpByCharacter instead, because PhantasyStar1Member has no field for it.
 * Moving an entry breaks both.
 */
type PreviewMember = readonly [
  ...[hp: number, hpMax: number, tp: number, tpMax: number, status: 'Normal' | 'Poison' | 'Curse' | 'P+C'],
  ...[attack: number, defense: number, level: number, nextXp: number],
]

interface PreviewScene {
  floorLabel: string
  dungeonIndex?: number
  meseta: number
  /** A floor of a dungeon, where the party stands in it and where it looks; or else a planet. */
  map?: keyof typeof PHANTASY_STAR1_PREVIEW_MAPS
  /**
   * Becomes the tile SIDE * row + column. The row counts from the top of the whole floor, not from
   * the drawing's firstRow.
   */
  standsAt?: readonly [column: number, row: number, facing: 'u' | 'r' | 'd' | 'l']
  /**
   * Its presence alone decides the game mode: a scene without it is taken to be in a dungeon.
   */
  planet?: number
  /**
   * In the order of PHANTASY_STAR1_CHARACTERS, without gaps and four at most: a fifth would find
   * no character to take its key from.
   */
  party: readonly PreviewMember[]
}

// biome-ignore format: a table
const PHANTASY_STAR1_PREVIEW_SCENES: readonly PreviewScene[] = [
  {
    floorLabel: 'Camineet Warehouse B1', dungeonIndex: 2, meseta: 120, map: 'wh', standsAt: [3, 12, 'u'],
    party: [[14, 16, 0, 0, 'Normal', 8, 6, 1, 24]],
  },
  {
    floorLabel: 'Naula Cave B2F', dungeonIndex: 17, meseta: 860, map: 'nc', standsAt: [8, 4, 'r'],
    party: [
      [22, 28, 6, 10, 'Normal', 18, 14, 3, 60],
      [30, 30, 0, 0, 'Normal', 20, 18, 2, 140],
    ],
  },
  {
    floorLabel: 'Baya Malay B3F', dungeonIndex: 8, meseta: 2310, map: 'bm', standsAt: [12, 9, 'l'],
    party: [
      [0, 34, 0, 32, 'Normal', 38, 26, 5, 40],
      [18, 38, 0, 0, 'Poison', 32, 28, 5, 220],
      [44, 52, 0, 0, 'Normal', 36, 24, 4, 90],
      [6, 30, 12, 52, 'Normal', 20, 18, 6, 300],
    ],
  },
  {
    floorLabel: 'Medusa Tower B1F', dungeonIndex: 3, meseta: 4200, map: 'mt', standsAt: [10, 5, 'd'],
    party: [
      [12, 16, 30, 38, 'Normal', 42, 28, 6, 130],
      [40, 40, 0, 0, 'Normal', 35, 30, 5, 400],
      [55, 55, 0, 0, 'Normal', 38, 25, 4, 160],
      [35, 35, 60, 60, 'P+C', 22, 20, 7, 440],
    ],
  },
  {
    floorLabel: 'Palma Overworld', meseta: 640, planet: 0,
    party: [
      [20, 26, 4, 8, 'Normal', 16, 12, 3, 90],
      [28, 30, 0, 0, 'Normal', 18, 16, 2, 160],
    ],
  },
  {
    floorLabel: 'Motavia Overworld', meseta: 3100, planet: 1,
    party: [
      [30, 40, 20, 30, 'Normal', 40, 27, 6, 300],
      [34, 38, 0, 0, 'Normal', 33, 29, 5, 500],
      [50, 52, 0, 0, 'Normal', 37, 25, 4, 240],
    ],
  },
  {
    floorLabel: 'Dezoris Overworld', meseta: 5800, planet: 2,
    party: [
      [44, 50, 36, 40, 'Normal', 48, 34, 8, 600],
      [42, 46, 0, 0, 'Normal', 40, 34, 7, 800],
      [60, 62, 0, 0, 'Normal', 44, 30, 6, 520],
      [38, 40, 64, 70, 'Normal', 26, 24, 8, 700],
    ],
  },
]
/**
 * An index into the scenes, so that a scene inserted before it changes what is shown without a
 * preset.
 */
const PHANTASY_STAR1_PREVIEW_DEFAULT = 3

/**
 * The bits that phantasyStar1StatusLabel turns back into these words; P+C is 0x80 | 0x40, which is
 * 0xC0.
 */
const STATUS = { Normal: 0, Poison: POISONED, Curse: CURSED, 'P+C': POISONED | CURSED }

/**
 * Without a member every value is 0, which is what makes isMemberPresent answer false. A present
 * member gets 1 for each piece of gear and bit 0 of the status, so that a poisoned one has 0x81;
 * the status label looks at bits 7 and 6 only.
 */
function memberOf(member: PreviewMember | undefined): PhantasyStar1Member {
  const [hp, hpMax, tp, tpMax, status, attack, defense, level] = member ?? [0, 0, 0, 0, 'Normal', 0, 0, 0]
  const isThere = member ? 1 : 0
  return {
    status: STATUS[status] | isThere,
    hp,
    hpMax,
    tp,
    tpMax,
    exp: 0,
    level,
    attack,
    defense,
    weapon: isThere,
    armor: isThere,
    shield: isThere,
  }
}

/** A floor's letters, tile by tile. */
function lettersOf({ map }: PreviewScene): string {
  // Open land has no drawing: all 256 tiles become unwalked floor, and none counts as visited.
  if (!map) return 'o'.repeat(LAYOUT_LENGTH)
  const { firstRow, rows } = PHANTASY_STAR1_PREVIEW_MAPS[map]
  // The trim drops the line break after the opening backtick, which would otherwise push every row
  // down by one.
  const drawn = rows.trim().split('\n')
  // Rows above and below the drawing become 16 walls, and short ones are filled up on the right.
  // With firstRow 4, the "e" of "___e" lands on tile 4 * 16 + 3 = 67. A drawn row longer than SIDE
  // would shift all tiles after it, since padEnd does not cut.
  return Array.from({ length: SIDE }, (_, row) => (drawn[row - firstRow] ?? '').padEnd(SIDE, '_')).join('')
}

export interface PhantasyStar1Preview {
  floorLabel: string
  visitedIndices: number[]
  /**
   * These are among the visited tiles, too. The layout itself holds a pit as plain floor, 0, so
   * only this list tells them apart.
   */
  pitIndices: number[]
  nextXpByCharacter: Partial<Record<CharacterKey, number>>
  planet: number | null
  state: PhantasyStar1State
}

export function phantasyStar1PreviewState(preset: unknown): PhantasyStar1Preview {
  // Number(null) would be 0 and choose the first scene, so a missing preset becomes NaN, which
  // leads to the default just as unreadable text does.
  const number = Number(preset ?? Number.NaN)
  const last = PHANTASY_STAR1_PREVIEW_SCENES.length - 1
  const scene =
    PHANTASY_STAR1_PREVIEW_SCENES[clampRound(Number.isNaN(number) ? PHANTASY_STAR1_PREVIEW_DEFAULT : number, 0, last)]!
  const { floorLabel, dungeonIndex = 0, meseta, standsAt = [0, 0, 'u'], planet = null, party } = scene
  // From here on, the index of a letter is the number of its tile.
  const letters = [...lettersOf(scene)]
  const tilesWhere = (isWanted: (letter: string) => boolean) =>
    letters.flatMap((letter, tile) => (isWanted(letter) ? [tile] : []))
  // For [10, 5] this is 16 * 5 + 10 = 90, a door on the "mt" floor.
  const position = SIDE * standsAt[1] + standsAt[0]
  // The ?? keeps planet 0 as it is. A dungeon gets 4, above the 3 of space, so that its map group
  // is no planet's open land.
  const place = planet ?? 4
  // Mode 11 is one that phantasyStar1IsDungeonMode accepts and 9 is not, while both pass
  // phantasyStar1IsBaselineMode. The direction is the letter's place in "urdl", from 0 for north
  // to 3 for west. Every letter used in a drawing needs its entry in TILES, or its tile would be
  // undefined.
  return {
    floorLabel,
    visitedIndices: tilesWhere((letter) => !NOT_WALKED.includes(letter)),
    pitIndices: tilesWhere((letter) => letter === 'p'),
    nextXpByCharacter: Object.fromEntries(party.map((member, at) => [PHANTASY_STAR1_CHARACTERS[at]!.key, member[8]])),
    planet,
    state: {
      alis: memberOf(party[0]),
      myau: memberOf(party[1]),
      odin: memberOf(party[2]),
      noah: memberOf(party[3]),
      meseta,
      dungeonProbe: {
        dungeonDirection: 'urdl'.indexOf(standsAt[2]),
        dungeonPosition: position,
        dungeonIndex,
        idx000cEngineGuess: 17,
        idx0075FacingGuess: 5,
        idx125aMapCellGuess: position,
        idx125b: 0,
        idx125c: position + 1,
      },
      gameMode: planet === null ? 11 : 9,
      dungeonLayoutTiles: letters.map((letter) => TILES[letter]!),
      mapGroup: place,
      locationId: place,
      activeDifficulty: phantasyStar1Difficulty(),
      mapMoveRepeatDelay: 11,
      mapMoveMode: 0,
    },
  }
}
