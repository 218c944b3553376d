import type { MapCellPlace } from '../kit/map/dynamicMap'
import type { GolvelliusPaletteName } from './golvelliusSprites'

/** A bit of the game's memory. */
type Flag = readonly [address: number, bit: number]

interface Equipment {
  name: string
  shortName: string
  sprite: string
  palette: GolvelliusPaletteName
  /** Sword, shield and boots are upgraded in the order of the table; the rest are accessories. */
  group: 'sw' | 'sh' | 'bt' | 'ac'
  /** How far into the game the preview has it, in percent. */
  at: number
  /** What it costs, or where it comes from. */
  priceLabel: string
  /** Where the game remembers it. The player has what is without one from the start. */
  flag?: Flag
}

const OTHERS = 0x0846

// biome-ignore format: a table
export const GOLVELLIUS_EQUIPMENT: readonly Equipment[] = [
  {
    name: 'Long Sword', shortName: 'Long Sword', sprite: 'sword', palette: 'steel',
    group: 'sw', at: 0, priceLabel: 'Start', flag: [0x0848, 0],
  },
  {
    name: 'Valley Sword', shortName: 'Valley', sprite: 'sword', palette: 'frost',
    group: 'sw', at: 30, priceLabel: '12,000', flag: [0x0848, 1],
  },
  {
    name: 'Legendary Sword', shortName: 'Legendary', sprite: 'sword', palette: 'flame',
    group: 'sw', at: 74, priceLabel: '50,000', flag: [0x0848, 2],
  },
  {
    name: 'Magic Mirror', shortName: 'Mirror', sprite: 'mirror', palette: 'sky',
    group: 'ac', at: 90, priceLabel: '25,000', flag: [OTHERS, 2],
  },
  {
    name: 'Zest Boots', shortName: 'Zest Boots', sprite: 'boots', palette: 'ember',
    group: 'bt', at: 0, priceLabel: 'Start',
  },
  {
    name: 'Aqua Boots', shortName: 'Aqua Boots', sprite: 'boots', palette: 'ocean',
    group: 'bt', at: 50, priceLabel: '20,000', flag: [0x0817, 6],
  },
  {
    name: 'Ascent Boots', shortName: 'Ascent Boots', sprite: 'wings', palette: 'ember',
    group: 'bt', at: 86, priceLabel: '70,000', flag: [0x0817, 7],
  },
  {
    name: 'Invincibility Ring', shortName: 'Invincible', sprite: 'ring', palette: 'crimson',
    group: 'ac', at: 44, priceLabel: '10,000', flag: [OTHERS, 3],
  },
  {
    name: "Arusazu's Shield", shortName: 'Arusazu', sprite: 'shield', palette: 'cobalt',
    group: 'sh', at: 18, priceLabel: '8,000', flag: [0x0849, 0],
  },
  {
    name: "Remedia's Shield", shortName: 'Remedia', sprite: 'shield', palette: 'copper',
    group: 'sh', at: 72, priceLabel: '40,000', flag: [0x0849, 1],
  },
  {
    name: "Aresta's Pendant", shortName: 'Aresta', sprite: 'pendant', palette: 'sky',
    group: 'ac', at: 24, priceLabel: 'Meadow', flag: [0x083e, 0],
  },
  {
    name: "Ramurasu's Pendant", shortName: 'Ramurasu', sprite: 'pendant2', palette: 'violet',
    group: 'ac', at: 36, priceLabel: 'Graveyard', flag: [0x083e, 1],
  },
  {
    name: 'Green Mea', shortName: 'Green', sprite: 'potion', palette: 'meadow',
    group: 'ac', at: 14, priceLabel: 'Varies', flag: [OTHERS, 0],
  },
  {
    name: 'Purple Mea', shortName: 'Purple', sprite: 'potion', palette: 'wine',
    group: 'ac', at: 42, priceLabel: 'Varies', flag: [OTHERS, 1],
  },
]

/** The last one is the end of the game, which the memory does not tell. */
export const GOLVELLIUS_BOSSES = [
  { name: 'Desba', area: 'Desba Valley', at: 10, sprite: 'despa' },
  { name: 'Rolick', area: 'Rolick Desert', at: 22, sprite: 'rolick' },
  { name: 'Bachular', area: 'Graveyard', at: 34, sprite: 'bachular' },
  { name: 'Fosbus', area: 'Fosbos Swamp', at: 48, sprite: 'fosbus' },
  { name: 'Warlic', area: 'Warlic Lake', at: 60, sprite: 'warlic' },
  { name: 'Crawky', area: 'Crawky Forest', at: 76, sprite: 'crawky' },
  { name: 'Haidee', area: 'Heidi Forest', at: 90, sprite: 'haidee' },
  { name: 'Golvellius', area: 'Heidi Forest', at: 100, sprite: 'golvellius' },
] as const

export const CRYSTALS_MAX = GOLVELLIUS_BOSSES.length - 1
export const LIFE_MAX = 7
export const POTIONS_MAX = 19
export const RINGS_MAX = 3

/** The most gold that the purse holds, by the number of Bibles. */
export const GOLVELLIUS_GOLD_CAPS = [
  ...[1000, 2000, 4000, 6000, 8000, 10_000, 12_000, 16_000, 20_000, 24_000, 28_000],
  ...[32_000, 38_000, 44_000, 50_000, 56_000, 64_000, 72_000, 80_000, 90_000, 100_000],
]
export const BIBLES_MAX = GOLVELLIUS_GOLD_CAPS.length - 1

/** The overworld's screens are numbered row by row. Each has the letter of its region. */
const SCREENS = `
CCCCCHHHGGGGG
CCCCCHHHGGGGG
CCCCCHHHGGGGG
CCCCHHHHGGGGR
CCCCHHHHGGGRR
CCCHHHHHGGRRR
CCCHHHHHMGRRR
WWBBBHHHMMRRR
WWBBBHHHMMRRR
WWBBBBMMMRRRR
WWWWBBMMMMRRR
WWWWBFFFFMDDD
WWWWWFFFFFDDD
WWWWWFFFFFDDD`
  .trim()
  .split('\n')
export const SCREEN_COLS = SCREENS[0]!.length
export const SCREEN_ROWS = SCREENS.length

export const CRAWKY_FOREST = 'Crawky Forest'
export const FIRST_REGION = 'Desba Valley'
const REGIONS: Readonly<Record<string, string>> = {
  C: CRAWKY_FOREST,
  H: 'Heidi Forest',
  G: 'Graveyard',
  R: 'Rolick Desert',
  M: 'Meadow',
  W: 'Warlic Lake',
  B: 'Beach',
  F: 'Fosbos Swamp',
  D: FIRST_REGION,
}

/** Null for a number that no screen has. */
export function golvelliusScreenCell(screen: number): MapCellPlace | null {
  const isScreen = Number.isInteger(screen) && screen >= 0 && screen < SCREEN_COLS * SCREEN_ROWS
  return isScreen ? { col: screen % SCREEN_COLS, row: Math.floor(screen / SCREEN_COLS) } : null
}

export function golvelliusScreenArea(screen: number): string {
  const cell = golvelliusScreenCell(screen)
  return (cell && REGIONS[SCREENS[cell.row]![cell.col]!]) ?? FIRST_REGION
}
